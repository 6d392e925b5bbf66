import { onScopeDispose } from 'vue'
import { succeeded } from '@/core/answers'
import { oneAtATime } from '@/core/taps'
import { pause } from '@/core/time'
import { takeGivenCoupon } from '@/features/chat/groups/api'
import { isJoinedGroup, type MemberRow } from '@/features/chat/members/modes'
import { ShareKind, writeCard } from '@/features/kit/sending/cards'
import { sendCard, sendPicture } from '@/features/kit/sending/send'
import { conversationIdOf, toGroup, toMember } from '@/features/kit/sending/targets'
import type { ShareData } from '@/features/kit/sharing/share'
import { type LocalFile, releaseFile, same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { fileAt } from '@/platform/media'
import { usePage } from '@/platform/pages'
import { prase, readJson } from '@/platform/routes'

function cardOf(kind: 'share' | 'coupon', { title = '', label = '', img_src = '', href, type, jztype, ...gift }: ShareData) {
  return writeCard(kind, title, {
    pageUrl: prase(String(href ?? '')) ?? '',
    type: same(jztype, ShareKind.largePicture) ? ShareKind.largePicture : (type ?? ShareKind.invitation),
    imageUrl: img_src,
    title: label,
    couponId: gift.couponId ?? '',
    from_id: gift.from_id ?? '',
  })
}

/** Sends what the page was opened with, as a card, a picture or a gift, to a row of the picker; then the page closes. */
export function useHandingOver() {
  const page = usePage<'/TUIKit/TUI-Conversation/search/search'>()
  const shared = readJson<ShareData>(page.query.share_data)
  const picture = page.note.picture as string | undefined
  let file: LocalFile | undefined
  onScopeDispose(() => file && releaseFile(file))
  /** Who has the gift's card already: when the coupon couldn't be taken, another try sends no second one. */
  const reached = new Set<string>()

  async function send(row: MemberRow, isGift: boolean) {
    const target = isJoinedGroup(row) ? toGroup(row.number!) : toMember(row.member_id!)
    if (picture) return sendPicture(target, (file ??= await fileAt(picture)))
    if (!shared) return void toast('没有可分享的内容')
    const chat = conversationIdOf(target)
    if (!reached.has(chat) && !(await sendCard(target, cardOf(isGift ? 'coupon' : 'share', shared)))) return
    reached.add(chat)
    return !isGift || succeeded(await takeGivenCoupon({ id: shared.couponId ?? '' }))
  }

  return oneAtATime(async (row: MemberRow, isGift: boolean) => {
    const verb = isGift ? '赠送' : '分享'
    if (!(await withLoading(`${verb}中`, send(row, isGift)))) return
    void toast(`${verb}成功`)
    await pause(800)
    page.close()
  })
}
