import { expect, test } from 'vitest'
import { site } from './site'

async function upload(name: string, content: string) {
  const body = new FormData()
  body.append('file', new Blob([content]), name)
  const reply = await fetch(`${site.url}/rest/2.0/file/file/upload`, { method: 'POST', body })
  return site.url + ((await reply.json()) as { response_data: { file: string } }).response_data.file
}

test('an uploaded drawing shows as a picture, but opened by itself it is a download', async () => {
  const script = '<script>localStorage.stolen = 1</script>'
  const address = await upload('a.svg', `<svg xmlns="http://www.w3.org/2000/svg" width="30" height="20">${script}</svg>`)
  const { page, stored } = await site.open('/pages/login/new_login/login')
  const width = await page.evaluate(async src => {
    const image = Object.assign(new Image(), { src })
    await image.decode()
    return image.naturalWidth
  }, address)
  expect(width).toBe(30)

  await Promise.all([page.waitForEvent('download'), page.evaluate(to => location.assign(to), address)])
  expect(await stored('stolen')).toBeNull()
})

test('a player gets the range it asks for', async () => {
  const address = await upload('a.mp3', '0123456789')
  const parts = ['2-4', '7-', '8-99', '10-'].map(async range => {
    const reply = await fetch(address, { headers: { range: `bytes=${range}` } })
    return `${reply.status} ${await reply.text()}`
  })
  expect(await Promise.all(parts)).toEqual(['206 234', '206 789', '206 89', '416 '])
})
