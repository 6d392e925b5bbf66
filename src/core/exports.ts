import { localFile } from '@/platform/basics'
import { withLoading } from '@/platform/feedback'
import { addressOf, http, parseBody, type RoadName } from '@/platform/http'
import { saveToAlbum } from '@/platform/media'
import { getTokenStorage } from '@/platform/storage'
import { succeeded } from './answers'
import type { Outcome } from './endpoints'

/** Saves a server's table as a file. It is about people, so it is asked for with the token, which belongs in no address. */
export async function saveTable({ road, path }: { road: RoadName; path: string }, fields: object, name: string) {
  const form = { ...fields, access_token: getTokenStorage() }
  const { status, file } = await withLoading('加载中', http.download(addressOf(road, path), undefined, form))
  if (status >= 400 || /json|html/.test(file.type)) {
    const said = parseBody(await file.blob.text())
    return void succeeded(said && typeof said === 'object' ? (said as Outcome) : {})
  }
  await saveToAlbum(localFile(file.blob, `${name}.${/csv/.test(file.type) ? 'csv' : 'xls'}`))
}
