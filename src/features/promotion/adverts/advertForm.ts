import { computed, reactive, ref, shallowRef } from 'vue'
import { listOf, succeeded } from '@/core/answers'
import { useSaving } from '@/core/saving'
import type { ChoosableCourse } from '@/features/kit/notices/CourseChooser.vue'
import { BALANCE_ONLY, usePayment } from '@/features/money/payment/hosting'
import { passes } from '@/core/checks'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import {
  ADVERT_PAY,
  type AdvertForm,
  type AdvertKind,
  advertisableCourses,
  advertKinds,
  type AdvertOrderRow,
  advertPrice,
  buyAdvert,
  Charged,
  editAdvert,
  PIECES,
} from './api'

const FRESH: AdvertForm = {
  info: '',
  project_id: '',
  price: 0,
  type: '',
  area: 1,
  img: '',
  num: 1,
  traff_num: '',
  pay_password: '',
  typeLabel: '',
}

/** Buys an advert; or, with `types` 2, changes the text, picture and course of one that is paid for. */
export function useAdvertForm() {
  const page = usePage<'/pages/Advertisingplacement/Addadvertisement/Addadvertisement'>()
  const edited = same(page.query.types, 2) ? page.handed<AdvertOrderRow>('info') : undefined
  const tellList = page.note.saved as (() => void) | undefined
  const form = reactive<AdvertForm>({ ...FRESH, ...edited })
  const kinds = shallowRef<AdvertKind[]>([])
  const hint = ref('')
  /** Whether `price` is that of what is chosen at this moment. */
  const isPriced = ref(false)
  const isByTime = computed(() => same(form.type, Charged.time))
  const takesPicture = computed(() => !same(form.area, PIECES))
  const refuseChange = () => void toast('不可编辑！', { ms: 3000 })

  let question = 0
  async function quote() {
    const mine = ++question
    isPriced.value = false
    const { area, type, num } = form
    try {
      const answer = await advertPrice({ area, type, num })
      if (mine !== question || !succeeded(answer) || answer.price === undefined) return
      form.price = answer.price
      isPriced.value = true
    } finally {
      // Without an answer, the form would keep the price of another amount.
      if (mine === question && !isPriced.value) form.price = 0
    }
  }

  function chooseKind(kind: AdvertKind, asked = true) {
    Object.assign(form, { type: kind.type, typeLabel: kind.title, num: 1 })
    hint.value = asked ? (kind.placeholder ?? '') : ''
    return quote()
  }

  async function loadKinds() {
    const { area } = form
    const answer = await advertKinds({ area })
    if (!same(area, form.area) || !succeeded(answer)) return
    kinds.value = listOf(answer.list)
    const own = kinds.value.find(({ type }) => same(type, form.type))
    if (edited) form.typeLabel = own?.title
    else if (kinds.value[0]) await chooseKind(kinds.value[0], false)
  }
  page.onLoad(loadKinds)

  function chooseArea(area: number) {
    if (edited) return refuseChange()
    // Without a price, the answers for this area may have been lost.
    if (same(area, form.area) && form.price) return
    question++
    isPriced.value = false
    Object.assign(form, { area, type: '', typeLabel: '', num: 1, price: 0 })
    kinds.value = []
    return loadKinds()
  }

  function setAmount(num: number) {
    if (edited || same(num, form.num)) return
    form.num = num
    return quote()
  }
  function typeAmount(text: string) {
    if (!Number(text)) void toast('已选择最小数量', { ms: 3000 })
    return setAmount(Number(text) || 1)
  }

  const courses = shallowRef<ChoosableCourse[]>([])
  async function loadCourses() {
    const answer = await withLoading('加载中', advertisableCourses())
    if (!succeeded(answer)) return false
    courses.value = listOf(answer.list)
    if (!courses.value.length) void toast('暂无可推广课程')
    return courses.value.length > 0
  }

  const payment = usePayment()
  const buy = () =>
    passes(
      [form.info.trim(), '请输入推广描述'],
      [!takesPicture.value || form.img, '请上传宣传图片'],
      [form.project_id, '请选择课程'],
    ) &&
    payment.buy({
      payapi: ADVERT_PAY,
      order: () => buyAdvert({ ...form }),
      toPay: ({ sn, price }) => ({ sn, fen: price, mode: BALANCE_ONLY }),
      paid() {
        tellList?.()
        page.close()
      },
    })

  const { save } = useSaving(() => editAdvert({ ...edited!, ...form }), {
    accepted: tellList,
    done: '修改完成',
    icon: 'success',
    ms: 800,
  })

  return reactive({
    form,
    edits: !!edited,
    kinds,
    hint,
    isPriced,
    isByTime,
    takesPicture,
    courses,
    payment,
    refuseChange,
    chooseArea,
    chooseKind,
    setAmount,
    typeAmount,
    loadCourses,
    submit: () => (edited ? save() : buy()),
  })
}
