import { succeeded } from '@/core/answers'
import type { Numeric, Outcome } from '@/core/endpoints'
import { localFile } from '@/platform/basics'
import { withLoading } from '@/platform/feedback'
import { addressOf, http, parseBody } from '@/platform/http'
import { saveToAlbum } from '@/platform/media'
import { getTokenStorage } from '@/platform/storage'
import { SIGN_IN_EXPORT } from './api'

/** The server's table of who signed in to a show, as a file: it holds names and payments, so only the token opens it. */
export async function exportSignIns(record_id: Numeric | undefined) {
  const form = { record_id, access_token: getTokenStorage() }
  const { status, file } = await withLoading('加载中', http.download(addressOf('live', SIGN_IN_EXPORT), undefined, form))
  if (status >= 400 || /json|html/.test(file.type)) {
    const said = parseBody(await file.blob.text())
    return void succeeded(said && typeof said === 'object' ? (said as Outcome) : {})
  }
  await saveToAlbum(localFile(file.blob, `签到记录.${/csv/.test(file.type) ? 'csv' : 'xls'}`))
}
