import { isOk, listOf, quietly } from '@/core/answers'
import { counsellorCheck } from '@/core/api'
import { keepCurrent } from '@/core/current'
import { useLoading } from '@/core/loading'
import { throttle } from '@/core/taps'
import { same } from '@/platform/basics'
import { agrees, toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { type CertificationItem, CertificationState as State, certifications, PROFILE_TEXTS, RELATIVES } from './api'
import { LISTENER } from './kinds'

const WORDS: Record<number, string> = {
  [State.none]: '去认证',
  [State.underReview]: '审核中',
  [State.passed]: '已通过',
  [State.refused]: '未通过，去修改认证',
  [State.editable]: '去修改',
}

const stateOf = (item: CertificationItem) => Number(item.verif_status)
const isProfileTexts = ({ id }: CertificationItem) => same(id, PROFILE_TEXTS)

export function actionOf(item: CertificationItem) {
  if (isProfileTexts(item)) return stateOf(item) === State.underReview ? '去修改' : ''
  return stateOf(item) === State.feeDue ? item.margin_title : WORDS[stateOf(item)]
}

const openTexts = () => pages.open('/pages/min/authentication/jianjie')

export function useCentre() {
  const centre = useLoading(certifications, ({ response_data, info }) => ({
    items: listOf(response_data),
    application: info || undefined,
  }))
  let isCounsellor = false
  keepCurrent(async () => {
    const checked = quietly(counsellorCheck())
    await centre.again()
    const answer = await checked
    isCounsellor = !!answer && isOk(answer)
  })

  function apply(item: CertificationItem) {
    if (same(item.id, RELATIVES) || item.shop === 'relatives') return pages.open('/pages/min/authentication/my_relatives')
    const { refuse_list, ...record } = centre.value?.application ?? {}
    // Why another application was refused says nothing about a new one.
    const data = stateOf(item) === State.refused ? { ...record, refuse_list } : record
    pages.open('/pages/min/authentication/verify_info', { id: item.id }, { note: { data } })
  }

  const editTexts = (allowed: boolean) => (allowed ? openTexts() : toast('请先认证咨询师'))

  async function tellPassed({ id }: CertificationItem) {
    if (!same(id, LISTENER)) return toast('已完成当前等级认证')
    if (await agrees({ title: '提示', text: '当前认证已经完成，点击确定可修改咨询师简介内容' })) openTexts()
  }

  const STEPS: Record<number, (item: CertificationItem) => unknown> = {
    [State.none]: apply,
    [State.underReview]: () => toast('当前认证审核中,请审核完毕再操作'),
    [State.passed]: tellPassed,
    [State.refused]: apply,
    [State.editable]: () => editTexts(isCounsellor),
    [State.feeDue]: ({ margin_type: type }) => pages.open('/pages/min/setting/securityManage', { type }),
  }
  const choose = throttle((item: CertificationItem) =>
    isProfileTexts(item) ? editTexts(stateOf(item) === State.underReview) : STEPS[stateOf(item)]?.(item),
  )

  return { centre, choose }
}
