import { test } from 'vitest'
import { COUNSELLOR, NEWCOMER, site } from './site'

const PHOTO = 'public/static/icon-192.png'

test('a case with a price is published, and its reader is asked for it', async () => {
  const author = await site.open('/pages/CreatorCenter/Mywork/Mywork?type=3', { as: COUNSELLOR })
  await author.tap('发布案例')
  await author.type('请输入案例标题', '不敢说不的人')
  const chooser = author.page.waitForEvent('filechooser')
  await author.tap('添加图片')
  await (await chooser).setFiles(PHOTO)
  for (const text of ['案例分类', '情绪', '确定']) await author.tap(text)
  await author.type('请输入观看所需Davoder', '30')
  await author.type('请描述个案', '她总是答应别人。')
  await author.type('请描述原因分析', '害怕被讨厌。')
  await author.type('请描述采取措施', '从小事练习。')
  await author.tap('发布案例', 1)
  await author.reaches('/pages/CreatorCenter/Mywork/Mywork')
  await author.sees('30Davoder')

  const reader = await site.open('/pages/CreatorCenter/index', { as: NEWCOMER })
  await reader.tap('不敢说不的人 #情绪#')
  await reader.sees('观看全部(30)Davoder')
})
