import * as api from '@/features/chat/polled/api'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { refusalTo } from '@server/world/account/blocks'
import { type Member, memberById } from '@server/world/account/members'
import { nextId, state } from '@server/world/state'

examples({ '/pages/home/chat/chat': { query: { member_id: 2 } } })

interface Note {
  id: number
  from: number
  to: number
  content: string
  /** Its receiver has been given it. */
  told: boolean
}

/** The newest first. */
const notes = state<Note[]>(() => [
  { id: 2, from: 2, to: 1, content: '可以的，周六上午见。', told: true },
  { id: 1, from: 1, to: 2, content: '苏老师，这周可以约在周六吗？', told: true },
])

const between = ({ id }: Member, peerId: string) =>
  notes().filter(({ from, to }) => (from === id && to === Number(peerId)) || (to === id && from === Number(peerId)))

function tell(told: Note[], viewer: Member, count = told.length) {
  for (const note of told) note.told ||= note.to === viewer.id
  const list = told.map(({ id, from, content }) => ({
    id,
    content,
    type: Number(from === viewer.id),
    member_thumb: memberById(from)?.head_img,
  }))
  return { response_data: { count, list: list.reverse() } }
}

forMembers(api.polledHistory, ({ to_member_id, ...paging }, member) => {
  const { data, count } = paged(between(member, to_member_id), paging)
  return tell(data, member, count)
})

forMembers(api.polledNews, ({ member_id }, member) =>
  tell(
    between(member, member_id).filter(({ to, told }) => to === member.id && !told),
    member,
  ),
)

forMembers(api.sendPolled, ({ to_member_id, content }, member) => {
  const peer = memberById(to_member_id)
  if (!peer || peer === member) return refuse('用户不存在')
  if (!content) return refuse('请输入内容')
  const refusal = refusalTo(member.id, peer.id)
  if (refusal) return refusal
  notes().unshift({ id: nextId(), from: member.id, to: peer.id, content, told: false })
})
