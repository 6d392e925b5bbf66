import { computed, reactive, type Ref, ref } from 'vue'
import { listOf, SILENT, succeeded } from '@/core/answers'
import type { Check } from '@/core/checks'
import { refreshMember } from '@/core/memberRecord'
import { useSaving } from '@/core/saving'
import { currentMember } from '@/core/session'
import { type RegionChoice, regionChoice } from '@/features/kit/regions/regionWheels'
import { modal } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import {
  applyForCertification,
  type EarlierApplication,
  earlierApplication,
  type MemberTag,
  memberTags,
  type Particulars,
} from './api'

/** What is missing may come as the text "null"; an application that stands in an address can hold anything. */
const text = (value: unknown) => (typeof value === 'object' || ['undefined', 'null'].includes(String(value)) ? '' : String(value))

export const documentsOf = ({ paperwork_thumb }: EarlierApplication) => text(paperwork_thumb).split(',').filter(Boolean)

export const particularsOf = (earlier: EarlierApplication = {}): Particulars => ({
  head_img: text(earlier.head_img),
  name: text(earlier.name),
  sex: String(Number(earlier.sex) || ''),
  birthday: text(earlier.birthday),
  id_card_front: text(earlier.id_card_front),
  id_card_obverse: text(earlier.id_card_obverse),
  holding_idcard_pic: text(earlier.holding_idcard_pic),
  t_content: text(earlier.t_content),
})

/** What the member's own record says isn't asked again. */
export async function fillFromRecord(form: Pick<Particulars, 'sex' | 'birthday'>, region?: Ref<RegionChoice | undefined>) {
  const member = (await refreshMember()) ?? currentMember()
  form.sex ||= String(Number(member?.sex) || '')
  form.birthday ||= member?.birthday ?? ''
  if (region && member && Number(member.area_id)) region.value ??= regionChoice(member)
}

export function useApplication(verif_type: string) {
  const page = usePage()
  const form = reactive({ ...particularsOf(), code: '', certificates: [] as string[], tags: [] as MemberTag[], agreed: false })
  const mobile = computed(() => currentMember()?.mobile ?? '')
  const tagOptions = ref<MemberTag[]>([])
  const appliedBefore = ref(false)

  page.onLoad(async () => {
    const answer = await memberTags({ page: 1, num: 100 })
    if (succeeded(answer)) tagOptions.value = listOf(answer.response_data?.lists)
  })

  page.onLoad(async () => {
    const answer = await earlierApplication({ verif_type })
    takeEarlier(answer)
    await fillFromRecord(form)
  })

  function takeEarlier(answer: Awaited<ReturnType<typeof earlierApplication>>) {
    if (!succeeded(answer, SILENT)) return
    const { info, refuse_list } = answer.response_data ?? {}
    const [refusal] = listOf(refuse_list)
    if (refusal) void modal({ title: '提示', text: `审核未通过驳回原因：${refusal.refuse_description ?? ''}` })
    // An empty list stands for "none".
    if (!info || Array.isArray(info)) return
    appliedBefore.value = true
    Object.assign(form, particularsOf(info), {
      certificates: documentsOf(info),
      tags: listOf(info.tag_arr),
    })
  }

  const checks = (): Check[] => [
    [form.agreed, '请先同意协议'],
    [form.head_img, '头像不能为空'],
    [form.name, '名字不能为空,且大于2字符'],
    [form.sex, '性别不能为空'],
    [form.birthday, '出生年月日不能为空'],
    [mobile.value, '手机号不能为空'],
    [form.code, '验证码不能为空'],
    [form.id_card_front, '身份证正面未上传'],
    [form.id_card_obverse, '身份证反面未上传'],
    [form.holding_idcard_pic, '手持身份证正面未上传'],
    [form.certificates.length, '请上传有效的相关证书'],
  ]

  function send() {
    const { certificates, tags, agreed, ...fields } = form
    return applyForCertification({
      ...fields,
      verif_type,
      v_mobile: mobile.value,
      holding_idcard_pic2: '',
      paperwork_thumb: certificates.join(),
      tag_ids: tags.map(tag => tag.id).join(),
    })
  }
  const { save } = useSaving(send, {
    checks,
    proof: answer => answer.response_data,
    failed: '认证失败：',
    done: '已成功,待审核',
    icon: 'success',
    mask: true,
    ms: 2000,
  })

  return { form, mobile, tagOptions, appliedBefore, submit: save }
}
