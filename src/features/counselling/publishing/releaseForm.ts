/** The older form, which publishes online and in-person services with times of their own. */
import { onScopeDispose, reactive, watch } from 'vue'
import { listOf, quietly, succeeded } from '@/core/answers'
import { type Check, passes } from '@/core/checks'
import type { Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { refreshMember } from '@/core/memberRecord'
import { toCny, toFen } from '@/core/money'
import { currentMember } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { isMobile } from '@/core/text'
import { type Category, subclasses } from '@/features/counselling/counsellorSearch/api'
import { forgetGrid, storedPicks } from '@/features/counselling/slots/storedGrid'
import type { RegionChoice } from '@/features/kit/regions/regionWheels'
import { type DepositRecord, deposits } from '@/features/money/deposits/api'
import { type PlatformError, same } from '@/platform/basics'
import { agrees, modal, toast, withLoading } from '@/platform/feedback'
import { backKey, pages, usePage } from '@/platform/pages'
import { DepositRefusal, releaseService } from './api'
import { DEPOSIT_PAGE, isCertified } from './gate'

export const MINUTES = 60
export const AT_ONCE = 1
export const BOOKED = 2

const DEPOSIT_FIRST = '为了用户的权益发布前需要交纳咨询保证金'

/** `type`: 1 online, 2 in person. It is the deposit's kind too. */
function useDeposit(type: number, checked: boolean) {
  const page = usePage()
  let deposit: DepositRecord | undefined
  const amount = () => `${toCny(deposit?.price)}元`
  const pay = () => pages.open(DEPOSIT_PAGE, { type })

  page.onLoad(() => quietly(refreshMember()))
  const check = oneAtATime(async () => {
    const answer = checked && (await isCertified(page)) && (await quietly(deposits({ type })))
    if (!answer || !succeeded(answer)) return
    deposit = listOf(answer.response_data?.lists)[0]
    if (!same(deposit?.now_go_pay, 1) || !page.isOnTop()) return
    const choice = await modal({ title: '提示', text: `${DEPOSIT_FIRST}￥${amount()}` })
    if (choice === 'ok') pay()
    else if (choice === 'cancel' && page.isOnTop()) backKey()
  })
  page.onShow(check)

  /** Whether the deposit is paid. Where its record wasn't read, it counts as paid, and the server decides. */
  async function stands() {
    const recorded = currentMember()?.[type === 2 ? 'off_subscribe_price' : 'on_subscribe_price']
    if (!same(deposit?.my_amount, 0) || Number(recorded)) return true
    if (await agrees({ title: '提示', text: DEPOSIT_FIRST + amount() })) pay()
    return false
  }
  return { stands, pay }
}

function uploadFailed(error: Error) {
  if ((error as PlatformError).code === 'transport') return modal({ text: `上传未成功：${error.message}`, cancel: false })
  return toast(`上传失败:${error.message}`, { ms: 2000 })
}

export function useReleaseForm() {
  const page = usePage()
  const { project_id, project_type, open_name, class_id } = page.query
  const inPerson = project_type === '4'
  const classFixed = ['5', '6', '7'].includes(project_type ?? '')
  const type = inPerson ? 2 : 1
  if (inPerson) page.setTitle('线下发布')
  else if (project_type && open_name) page.setTitle(open_name)

  const form = reactive({
    pictures: [] as string[],
    uploading: false as boolean | undefined,
    title: '',
    advisory_type: inPerson ? BOOKED : 0,
    class: undefined as Category | undefined,
    tag: undefined as Category | undefined,
    times: [] as ReturnType<typeof storedPicks>,
    price: '',
    mobile: '',
    region: undefined as { name: string; ids: Numeric[] } | undefined,
    address: '',
    description: '',
  })

  const classesBelow = (pid: () => Numeric) =>
    useLoading(
      () => subclasses({ pid: pid(), type }),
      answer => listOf(answer.response_data?.lists),
    )
  const classes = classesBelow(() => 0)
  const tags = classesBelow(() => form.class?.id ?? 0)

  page.onLoad(async () => {
    await classes.again()
    form.class ??= classes.value?.find(one => same(one.id, class_id))
  })
  // The tags of the class before must not be chosen for this one.
  watch(
    () => form.class?.id,
    () => {
      form.tag = tags.value = undefined
      return tags.again()
    },
  )

  const chooseTimes = () => pages.open('/pages/counsel/releaseCounsel/selectCounselTime', { set_range_time: MINUTES, type })
  // Slots that a booking left in the storage aren't this service's.
  forgetGrid()
  page.onShow(() => (form.times = storedPicks()))
  onScopeDispose(forgetGrid)

  function takeRegion({ label, selectCity }: RegionChoice) {
    const name = label.split('-').join(' ').trim()
    if (name) form.region = { name, ids: selectCity }
  }

  const booked = () => form.advisory_type === BOOKED
  const ofTheStudio = (): Check[] => [
    [form.mobile, '电话不能为空'],
    [isMobile(form.mobile), '电话有误'],
    [form.region, '地区不能为空'],
    [form.address.trim(), '地址不能为空'],
  ]
  const checks = (): Check[] => [
    [form.title.trim(), '标题不能为空'],
    [form.class, '咨询分类不能为空'],
    [form.tag, '咨询分类标签不能为空'],
    [!booked() || form.times.length, '咨询时间不能为空'],
    [!Number.isNaN(Number(form.price)), '请输入正确的价格'],
    [toFen(form.price) > 0, '价格不能为空或小于0'],
    [form.description.length >= 5, '咨询简介不能少于5字'],
    [form.pictures.length, '展示图不能为空'],
    ...(inPerson ? ofTheStudio() : [[form.advisory_type, '未选择咨询类型'] as const]),
  ]

  function fields() {
    const { title, advisory_type, description, mobile, address } = form
    const [a_province_id, a_city_id, a_area_id] = form.region?.ids ?? []
    return {
      type,
      title,
      thumb: form.pictures[0],
      class_id: form.class?.id,
      c_class_id: form.tag?.id,
      advisory_type,
      price: toFen(form.price),
      description,
      mobile,
      address,
      time_range: booked() ? JSON.stringify(form.times) : '',
      id: project_id,
      project_type,
      a_province_id,
      a_city_id,
      a_area_id,
    }
  }

  const deposit = useDeposit(type, !!project_type)

  const submitData = oneAtATime(async () => {
    if (!(await deposit.stands()) || !passes(...checks())) return
    const answer = await withLoading('', releaseService(fields()))
    if (succeeded(answer)) {
      void toast('提交成功', { ms: 2000 })
      pages.switchTab('/pages/home/index')
    } else if (Object.values(DepositRefusal).some(code => same(code, answer.error_code))) page.later(1000, deposit.pay)
  })

  return { form, inPerson, classFixed, classes, tags, chooseTimes, takeRegion, uploadFailed, submitData }
}
