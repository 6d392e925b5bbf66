/** The ways in which a profile is passed on: as a link, as a poster, and one of its works as a card in a chat. */
import { listOf } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import type { CounsellorProfile, TaughtCourse } from '@/features/counselling/counsellors/api'
import { tagNames } from '@/features/counselling/counsellors/cardRules'
import { qualificationsOf } from '@/features/counselling/counsellors/qualifications'
import { PACKAGE, PROFILE, SERVICE } from '@/features/kit/routes/openProfile'
import { ShareKind, writeCard } from '@/features/kit/sending/cards'
import { shareLink } from '@/features/kit/sharing/links'
import { type Board, type BoardNode, DEFAULT_FACE, inRpx, type NodeStyle } from '@/features/kit/sharing/poster'
import type { ShareData } from '@/features/kit/sharing/share'
import { routeText } from '@/platform/routes'
import { settings } from '@/platform/settings'

const mottoOf = (person: CounsellorProfile) => person.sign || '爱在Quarnivox，陪伴你的心声'

export const shareDataOf = (person: CounsellorProfile, member_id: Numeric, sharer?: Numeric): ShareData => ({
  title: mottoOf(person),
  label: person.name ? `【${person.name}】${tagNames(person.tag_arr, Infinity).join('|')}` : person.nickname,
  img_src: person.head_img,
  href: shareLink(PROFILE, { member_id, from_member_id: sharer }),
})

export const WorkKind = { service: 1, package: 2, course: 3 } as const
export type Work = Partial<Omit<TaughtCourse, 'tagarr'>>

export function chatCardOf(person: CounsellorProfile, kind: number, work: Work, from_member_id?: string) {
  const { id, project_type } = work
  const isCourse = kind === WorkKind.course
  return writeCard('share', mottoOf(person), {
    pageUrl: isCourse
      ? routeText('/pages/course/courseDetail/index', { open_id: id, project_type, from_member_id })
      : routeText(kind === WorkKind.service ? SERVICE : PACKAGE, { id, from_member_id }),
    type: ShareKind.invitation,
    imageUrl: (isCourse ? listOf(work.images)[0] : person.head_img) ?? '',
    title: `【${person.name ?? ''}】${work.title ?? ''}`,
  })
}

const WIDTH = 660
const CENTRED = { left: '50%', transform: 'translate(-50%,0)' }
const BROWN = '#945536'

const image = (src: string, css: NodeStyle): BoardNode => ({ type: 'image', src, css: inRpx(css) })
const text = (text: string, css: NodeStyle): BoardNode => ({
  type: 'text',
  text,
  css: inRpx({ fontSize: 20, color: '#333333', ...css }),
})
const box = (css: NodeStyle): BoardNode => ({ type: 'view', css: inRpx(css) })

/** In centred rows of four. */
const badges = (codes: Numeric[]) =>
  qualificationsOf(codes).flatMap((name, index, names) => {
    const row = Math.floor(index / 4)
    const rowWidth = 130 * Math.min(4, names.length - row * 4) - 20
    const [left, top] = [(WIDTH - rowWidth) / 2 + 130 * (index % 4), 352 + 45 * row]
    // A longer name would wrap out of its box.
    const fontSize = name.length > 5 ? 15 : 20
    return [
      box({ left, top, width: 110, height: 30, borderRadius: 5, border: `1px solid ${BROWN}` }),
      text(name, { left, top: top + 2, width: 110, fontSize, lineHeight: 26, color: BROWN, textAlign: 'center' }),
    ]
  })

function column(left: number, heading: string, lines: string[]) {
  if (!lines.length) return []
  return [
    image(heading, { left, top: 450, width: 102, height: 40 }),
    ...lines.slice(0, 4).map((words, index) => text(words, { left, top: 510 + 40 * index, color: '#666' })),
  ]
}

/** What a counsellor says of themselves stands at the foot, the motto of anybody else in the middle. */
function wordsOf(person: CounsellorProfile) {
  const { t_content } = person
  if (!t_content)
    return [text(mottoOf(person), { ...CENTRED, top: 510, width: 480, fontSize: 24, lineHeight: 40, textAlign: 'center' })]
  return [
    text('咨询师说：', { left: 30, top: 700, fontSize: 24, fontWeight: 'bold', lineHeight: 24 }),
    text(`"${[...t_content].slice(0, 20).join('')}..."`, {
      left: 30,
      top: 750,
      width: 300,
      height: 104,
      fontSize: 24,
      lineHeight: 40,
    }),
  ]
}

/** The poster of a profile. That of an ordinary member has only some of the parts. */
export function posterOf(person: CounsellorProfile, member_id: Numeric): Board {
  const { head_img, nickname, sale_time } = person
  const whole = { width: WIDTH, height: 880 }
  return {
    ...inRpx({ ...whole, borderRadius: 20 }),
    views: [
      image(settings.cardPoster, { left: 0, top: 0, ...whole }),
      image(head_img || DEFAULT_FACE, { ...CENTRED, top: 147, width: 114, height: 114, borderRadius: 57, mode: 'aspectFill' }),
      text(nickname || '暂无', {
        ...CENTRED,
        top: 273,
        width: 200,
        height: 28,
        fontSize: 26,
        fontWeight: 'bold',
        lineHeight: 28,
        textAlign: 'center',
      }),
      ...(sale_time && sale_time !== '-' ? [text(`服务时长${sale_time}`, { ...CENTRED, top: 311, lineHeight: 20 })] : []),
      ...badges(listOf(person.verify_types)),
      ...column(46, settings.cardTagsHeading, tagNames(person.tag_arr, 4)),
      ...column(346, settings.cardGroupsHeading, listOf(person.goodgroupinfo)),
      ...wordsOf(person),
      box({ left: 511, top: 710, width: 100, height: 100, borderRadius: 20, border: '2rpx solid #000000', background: '#fff' }),
      { type: 'qrcode', text: shareLink(PROFILE, { member_id }), css: inRpx({ left: 518, top: 718, width: 84, height: 84 }) },
      text('扫码了解更多', { left: 502, top: 825, lineHeight: 32 }),
    ],
  }
}
