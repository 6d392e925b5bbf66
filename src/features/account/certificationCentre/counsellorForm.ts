import { computed, reactive, ref, shallowRef } from 'vue'
import { listOf, succeeded } from '@/core/answers'
import type { Check } from '@/core/checks'
import { useSaving } from '@/core/saving'
import { currentMember } from '@/core/session'
import { applyForCertification, type MemberTag, memberTags } from '@/features/account/certification/api'
import { documentsOf, fillFromRecord, particularsOf } from '@/features/account/certification/application'
import type { RegionChoice } from '@/features/kit/regions/regionWheels'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import type { CertificationApplication } from './api'
import { faultOf } from './identityNumber'
import { kindOf, SHORTEST_INTRODUCTION } from './kinds'

/** The application for one kind. It starts from the member's latest, whatever that was for. */
export function useCounsellorForm() {
  const page = usePage<'/pages/min/authentication/verify_info'>()
  const verif_type = page.query.id ?? ''
  const kind = kindOf(verif_type)
  const earlier = page.handed<CertificationApplication>('data') ?? {}
  const { head_img, senior_certificate, number } = earlier

  const form = reactive({
    ...particularsOf(earlier),
    id_card_num: String(earlier.id_card_num ?? ''),
    code: '',
    certificate: '',
    inauguration: '',
    documents: documentsOf(earlier),
    tags: listOf(earlier.tag_arr),
    agreed: false,
  })
  const region = shallowRef<RegionChoice>()
  const tagOptions = ref<MemberTag[]>([])
  const mobile = computed(() => currentMember()?.mobile ?? '')

  page.setTitle(kind.title)
  page.onLoad(() => fillFromRecord(form, region))
  page.onLoad(async () => {
    const answer = await memberTags({ page: 1, num: 100 })
    if (succeeded(answer)) tagOptions.value = listOf(answer.response_data?.lists)
  })

  const checks = (): Check[] => [
    [form.agreed, '请先同意协议'],
    [form.name, '真实姓名不能为空'],
    [form.sex, '性别不能为空'],
    [form.birthday, '出生年月日不能为空'],
    [region.value?.selectCity.every(Number), '请选择城市'],
    [!kind.tags || form.tags.length, '请选择擅长领域'],
    [!kind.post || form.inauguration, '请输入职务'],
    [mobile.value, '手机号不能为空'],
    [form.code, '验证码不能为空'],
    [form.id_card_num, '身份证号不能为空'],
    [form.id_card_front, '身份证正面未上传'],
    [form.id_card_obverse, '身份证反面未上传'],
    [form.holding_idcard_pic, '手持身份证正面未上传'],
    [!kind.certificate || form.certificate, kind.certificate?.missing ?? ''],
    [form.t_content, '请填写简介'],
    [form.t_content.length >= SHORTEST_INTRODUCTION, `简介不能小于${SHORTEST_INTRODUCTION}字`],
  ]

  function send() {
    const { documents, tags, agreed, ...fields } = form
    const [province_id = 0, city_id = 0, area_id = 0] = region.value!.selectCity
    return applyForCertification({
      ...fields,
      ...{ head_img, senior_certificate, number, province_id, city_id, area_id, verif_type },
      v_mobile: mobile.value,
      phonecode: currentMember()?.phonecode ?? '',
      paperwork_thumb: documents.join(),
      tag_ids: tags.map(tag => tag.id).join(),
    })
  }
  const { save } = useSaving(send, {
    checks,
    proof: ({ status }) => same(status, 1),
    failed: '认证失败：',
    done: '已成功,待审核',
    icon: 'success',
    backs: 2,
  })

  return {
    kind,
    form,
    region,
    tagOptions,
    mobile,
    refusal: earlier.refuse_list?.refuse_description,
    /** The earlier application didn't say the sex. */
    sexUnknown: same(earlier.sex, 0),
    warnOfNumber: () => void (form.id_card_num && toast(faultOf(form.id_card_num))),
    submit: save,
  }
}
