import { computed } from 'vue'
import { listOf, SILENT, succeeded } from '@/core/answers'
import { keepCurrent } from '@/core/current'
import { useLoading } from '@/core/loading'
import { knownMember, refreshMember } from '@/core/memberRecord'
import { handleLogin } from '@/core/messaging'
import { currentMember } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { goHome } from '@/features/account/signIn/afterLogin'
import { tookToken } from '@/features/account/signIn/token'
import { same } from '@/platform/basics'
import { agrees, toast, withLoading } from '@/platform/feedback'
import { AccountSwitchStatus, type LinkedAccount, linkedAccounts, switchAccount, unlinkAccount } from './api'

export function useAccounts() {
  const links = useLoading(linkedAccounts, answer => listOf(answer.list))
  keepCurrent(() => Promise.all([links.again(), knownMember(SILENT)]))

  const accounts = computed((): LinkedAccount[] => {
    const { nickname, head_img, mobile } = currentMember() ?? {}
    return [{ id: '', nickname, head_img, mobile, status: AccountSwitchStatus.current }, ...(links.value ?? [])]
  })

  async function switchTo({ id }: LinkedAccount) {
    const answer = await switchAccount({ id })
    if (!succeeded(answer) || !tookToken(answer)) return links.again()
    const member = await refreshMember()
    if (!member) return
    void handleLogin(member)
    goHome()
  }

  const choose = oneAtATime(async (account: LinkedAccount) => {
    if (same(account.status, AccountSwitchStatus.inReview)) await toast('当前账号正在审核中，不能切换！')
    if (same(account.status, AccountSwitchStatus.ready)) await withLoading('', switchTo(account))
  })

  async function remove({ id, nickname, status }: LinkedAccount) {
    if (same(status, AccountSwitchStatus.current)) return toast('不能删除当前登录的账号')
    if (!(await agrees({ title: '确认删除', text: `确定要删除账号 ${nickname} 吗？` }))) return
    const answer = await withLoading('', unlinkAccount({ id }))
    if (!succeeded(answer, { refused: () => toast(answer.error_msg || answer.msg || '删除失败') })) return links.again()
    links.value = links.value?.filter(link => link.id !== id)
    void toast('删除成功', { icon: 'success' })
  }

  return { links, accounts, choose, remove }
}
