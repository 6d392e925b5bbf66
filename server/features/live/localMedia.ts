/** The sound and video files that an anchor can play into a live. */
import * as api from '@/features/live/localMedia/api'
import { same } from '@/platform/basics'
import { forMembers, refuse } from '@server/frame'
import { audio, liveVideo } from '@server/samples/addresses'
import { drop, nextId, state } from '@server/world/state'

const { MediaType } = api
const VIDEO = /\.(mp4|avi|mov|wmv|flv|mkv|webm|3gp)$/i
const AUDIO = /\.(mp3|wav|ogg|m4a|aac|wma)$/i
const ANCHOR = 3

type Kept = api.MediaFile & { memberId: number }
const files = state<Kept[]>(() => [
  { id: 1, memberId: ANCHOR, file_name: '雨声.wav', file_url: audio(1), file_type: MediaType.audio },
  { id: 2, memberId: ANCHOR, file_name: '呼吸示范.webm', file_url: liveVideo(3), file_type: MediaType.video },
])

forMembers(api.mediaFiles, (_, { id }) => ({
  data: files()
    .filter(({ memberId }) => memberId === id)
    .map(({ memberId: _owner, ...file }) => file),
}))

forMembers(api.addMediaFile, ({ file_url, file_name }, { id: memberId }) => {
  const file_type = VIDEO.test(file_name) ? MediaType.video : AUDIO.test(file_name) ? MediaType.audio : undefined
  if (!file_type || !file_url) return refuse('不支持该文件格式')
  const file = { id: nextId(), memberId, file_name, file_url, file_type }
  files().push(file)
  return { data: { id: file.id, file_type } }
})

forMembers(api.deleteMediaFile, ({ id }, member) => {
  const file = files().find(one => same(one.id, id) && one.memberId === member.id)
  if (!file) return refuse('文件不存在')
  drop(files(), one => one === file)
})
