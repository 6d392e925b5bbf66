import * as api from '@/features/account/certification/api'
import { certificationType } from '@/features/account/certification/types'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import { certificate, face } from '@server/samples/addresses'
import { isSignedBy, OTHER_IDENTITY } from '@server/world/account/identity'
import { isSmsCode } from '@server/world/account/sms'
import { CONCERNS } from '@server/world/counselling/counsellors'
import { state } from '@server/world/state'
import { fileApplication } from './certificationCentre'

const TAGS = CONCERNS.map(({ id, title }): api.MemberTag => ({ id, tag_name: title }))

interface Filed {
  info: api.EarlierApplication
  /** The newest first; none while it awaits its review. */
  refusals: string[]
  passed?: true
}

const keyOf = (memberId: number, type: number | string) => `${memberId}-${type}`

export const applications = state(
  () =>
    new Map<string, Filed>([
      [
        keyOf(2, 5),
        {
          info: {
            head_img: face(2),
            name: '苏静宜',
            sex: 2,
            birthday: '1985-09-02',
            t_content: '从业十二年，擅长以催眠放松配合谈话，陪来访者处理焦虑与失眠。',
            paperwork_thumb: [certificate(1), certificate(2)].join(),
            tag_arr: TAGS.slice(0, 3),
          },
          refusals: ['身份证照片反光，无法辨认，请重新拍摄上传', '证书缺少发证机构盖章页'],
        },
      ],
    ]),
)

reviewed('offering', {
  title: '开课与咨询认证',
  waiting: () => [...applications()].flatMap(([id, filed]) => (filed.passed || filed.refusals.length ? [] : { id, filed })),
  member: ({ id }) => Number(id.split('-')[0]),
  facts: ({ id, filed: { info } }) => ({
    认证: certificationType(id.split('-')[1])?.label ?? '',
    姓名: info.name ?? '',
    身份证照片: [info.id_card_front, info.id_card_obverse, info.holding_idcard_pic].filter(one => one !== undefined),
    证书: (info.paperwork_thumb ?? '').split(','),
    简介: info.t_content ?? '',
  }),
  pass: ({ filed }) => void (filed.passed = true),
  reject: ({ filed }, reason) => void filed.refusals.unshift(reason),
})

answer(api.memberTags, paging => ({ response_data: { lists: paged(TAGS, paging).data } }))

forMembers(api.earlierApplication, ({ verif_type }, member) => {
  const { info, refusals = [] } = applications().get(keyOf(member.id, verif_type)) ?? {}
  return { response_data: { info, refuse_list: refusals.map(refuse_description => ({ refuse_description })) } }
})

forMembers(api.applyForCertification, (fields, member) => {
  if (fields.id_card_num) return fileApplication(fields, member)
  const { head_img, name, sex, birthday, id_card_front, id_card_obverse, holding_idcard_pic, paperwork_thumb } = fields
  const required = { head_img, name, sex, birthday, id_card_front, id_card_obverse, holding_idcard_pic, paperwork_thumb }
  const key = keyOf(member.id, fields.verif_type)
  if (!certificationType(fields.verif_type)) return refuse('认证类型不正确')
  if (fields.v_mobile !== member.mobile || !isSmsCode(fields.code)) return refuse('验证码错误')
  if (!Object.values(required).every(Boolean)) return refuse('资料不完整')
  if (!isSignedBy(member, name)) return refuse(OTHER_IDENTITY)
  const filed = applications().get(key)
  if (filed?.passed) return refuse('您已通过该认证')
  if (filed && !filed.refusals.length) return refuse('资料正在审核中，请勿重复提交')
  const tag_arr = TAGS.filter(tag => fields.tag_ids.split(',').includes(String(tag.id)))
  applications().set(key, { info: { ...required, t_content: fields.t_content, tag_arr }, refusals: [] })
  return { response_data: true }
})

examples({ '/pages/min/userDetail/editIndex': { query: { open_type: 5, open_name: '催眠咨询认证' }, as: '13800000002' } })
