import { reactive, watch } from 'vue'
import { listOf, succeeded } from '@/core/answers'
import type { Answer, Numeric } from '@/core/endpoints'
import { useCallingCodes } from '@/features/account/signIn/callingCodes'
import { toast } from '@/platform/feedback'
import { myMembers, type Recipient, SearchKind, searchRecipient } from './api'

export const SHORTEST = 5
const WHOLE = 11

/** Finds who gets a gift, by phone number. Only the answer for the number that stands in the field counts. */
export function useRecipient() {
  const codes = useCallingCodes({ once: true })
  const found = reactive({
    codes,
    phone: '',
    people: [] as Recipient[],
    chosen: undefined as Recipient | undefined,
    /** There has been an answer: the gift can go. */
    ready: false,
    /** Nobody has the number yet. */
    unregistered: false,
    clear,
    search,
    offerOwnMembers,
  })
  let question = 0

  function forget() {
    question++
    Object.assign(found, { people: [], chosen: undefined, ready: false, unregistered: false })
  }
  function clear() {
    found.phone = ''
    forget()
  }

  async function ask(request: Promise<Answer<{ data: Recipient[]; count: Numeric }>>) {
    const mine = ++question
    const answer = await request
    if (mine !== question || !succeeded(answer)) return false
    found.people = listOf(answer.data)
    found.chosen = found.people[0]
    found.unregistered = !found.chosen
    found.ready = true
    return found.unregistered
  }
  const everybody = () => ({ area: codes.chosen, page: 1, limit: 200 })

  async function search(type: number = SearchKind.whole) {
    if (found.phone.length < SHORTEST) return void toast('手机号输入错误')
    if (await ask(searchRecipient({ ...everybody(), phone: found.phone, type }))) void toast('该用户不存在')
  }
  function offerOwnMembers() {
    return ask(myMembers({ ...everybody(), phone: '' }))
  }

  // `sync`, since the code that writes the number may search for it in its next line.
  watch(
    () => [found.phone, codes.chosen],
    () => {
      forget()
      if (found.phone.length === WHOLE) return search()
    },
    { flush: 'sync' },
  )
  return found
}
