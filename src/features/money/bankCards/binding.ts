import { reactive, ref } from 'vue'
import { succeeded } from '@/core/answers'
import { knownMember } from '@/core/memberRecord'
import { useSaving } from '@/core/saving'
import { oneAtATime } from '@/core/taps'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { applyForCard, type CardHolder, confirmCard, type PendingBind } from './api'
import { announceCardsChanged } from './savedCards'

const TOLD_MS = 1000
/** The bank wants these with every application; the member isn't asked for them. */
const ALWAYS = {
  code: '',
  password: '',
  cert_begin_date: '1950-01-01',
  cert_end_date: '2099-12-12',
  cert_validity_type: '1',
  sex_name: '',
}

/** Adding a card: the application, then the code that the bank sends for it. */
export function useCardBinding() {
  const page = usePage()
  const holder = reactive<CardHolder>({ card_no: '', card_name: '', cert_no: '', mobile_no: '' })
  const code = ref('')
  const agreed = ref(false)
  let pending: PendingBind | undefined

  page.onLoad(async () => {
    const member = await knownMember()
    if (!member || member.cardid) return
    void toast('请先完成实名认证')
    page.laterIfOnTop(TOLD_MS, () => pages.open('/pages/face/face', { types: 2 }))
  })

  const askForCode = oneAtATime(async () => {
    const answer = await withLoading('加载中', applyForCard({ ...holder, ...ALWAYS }))
    if (!succeeded(answer)) return
    pending = answer.data
    void toast('发送成功')
  })

  const { save } = useSaving(() => confirmCard({ ...pending, verify_code: code.value }), {
    checks: () => [
      [agreed.value, '请先同意协议'],
      [code.value, '请输入验证码'],
    ],
    busy: '加载中',
    accepted: announceCardsChanged,
    done: '添加成功',
    icon: 'success',
    mask: true,
  })

  return { holder, code, agreed, askForCode, confirm: save }
}
