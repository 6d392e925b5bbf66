import { computed, reactive } from 'vue'
import { listOf } from '@/core/answers'
import type { Check } from '@/core/checks'
import type { Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { toCny, toFen } from '@/core/money'
import { counsellorProfile } from '@/features/counselling/counsellors/api'
import { serviceClasses } from '@/features/counselling/counsellorSearch/api'
import { same } from '@/platform/basics'
import { actionSheet, toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { type OwnService, ownService, publishService, serviceChoices, type ServiceFields } from './api'
import { dateChecks, discountFields, noDiscount, termsOf } from './discount'

const NEW_SERVICE: ServiceFields = {
  type: 1,
  coupon_stime: '',
  coupon_etime: '',
  thumb: '',
  class_id: '',
  store_id: '',
  advisory_type: '',
  description: '',
  mobile: '',
  address: '',
  time_range: '',
}

/** A new service, or the one with this id. */
export function useServiceForm(id?: string) {
  const form = reactive({
    title: '',
    classIds: [] as Numeric[],
    price: '',
    duration: { value: undefined as Numeric | undefined, text: '1小时' },
    discount: noDiscount(),
  })

  function fillFrom(record: OwnService | undefined) {
    if (!record) return
    form.title = record.title ?? ''
    form.classIds = String(record.c_class_id ?? '').match(/\d+/g) ?? []
    form.price = String(toCny(record.price) || '')
    form.duration = { value: record.hover_type, text: record.hover_txt || form.duration.text }
    form.discount = termsOf(record)
    return record
  }

  const edited = useLoading(
    () => ownService({ id: id! }),
    answer => fillFrom(answer.response_data),
    { refused: reason => toast(`错误${reason}`) },
  )
  const choices = useLoading(serviceChoices, answer => answer)
  const classList = useLoading(
    () => serviceClasses({ pid: 0, type: 2, is_home: 0 }),
    answer => answer,
  )
  const profile = useLoading(
    () => counsellorProfile({}),
    answer => answer.data,
  )
  usePage().onLoad(() => Promise.all([id && edited.again(), choices.again(), classList.again(), profile.again()]))

  const classes = computed(() => listOf(classList.value?.response_data?.lists))
  const modes = computed(() => listOf(id ? edited.value?.activitytype : choices.value?.list))
  const priceHint = computed(() => `${classList.value?.ddd ?? ''}${profile.value?.grade_price ?? ''}元起`)

  /** The chosen classes. A recorded class that isn't offered takes up no label. */
  const classIds = computed({
    get: () => (classList.value ? form.classIds.filter(id => classes.value.some(one => same(one.id, id))) : form.classIds),
    set: ids => (form.classIds = ids),
  })

  async function chooseDuration() {
    if (!choices.value) await choices.again()
    const durations = listOf(choices.value?.num)
    const chosen = durations.length ? await actionSheet(durations.map(one => one.text)) : null
    if (chosen !== null) form.duration = durations[chosen]!
  }

  const checks = (): Check[] => [
    [form.title.trim(), '标题不能为空！'],
    [classIds.value.length, '请先选择咨询分类！'],
    [toFen(form.price), '请输入价格'],
    ...dateChecks(form.discount),
  ]

  function send() {
    const { activitytype, ...record }: OwnService = edited.value ?? NEW_SERVICE
    return publishService({
      ...record,
      title: form.title,
      c_class_id: classIds.value.join(),
      price: toFen(form.price),
      hover_type: form.duration.value,
      ...discountFields(form.discount),
    })
  }

  return { form, edited, classes, classIds, modes, priceHint, chooseDuration, checks, send }
}
