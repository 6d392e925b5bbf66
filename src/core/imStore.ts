/** Messaging's state for the whole app. The chat window keeps its own (features/chat), and reads none of this. */
import { defineStore } from 'pinia'
import { toast, type ToastOptions } from '@/platform/feedback'
import { type Conversation, type GroupMember, type GroupProfile, im, type ImMessage, type ImProfile } from '@/platform/im'

const PAGE_SIZE = 15

export const useImGlobal = defineStore('global', {
  state: () => ({ isSdkReady: false }),
  actions: {
    setSdkReady(ready: boolean) {
      this.isSdkReady = ready
    },
    /** Short, and it blocks taps. */
    showToast({ title, icon, duration }: { title: string; icon?: ToastOptions['icon']; duration?: number }) {
      void toast(title, { icon: icon || 'none', ms: duration || 800, mask: true })
    },
  },
})

export const useImUser = defineStore('user', {
  state: () => ({ myInfo: {} as Partial<ImProfile>, blacklist: [] as string[], is_call_status: 0 }),
  actions: {
    updateMyInfo(profile: ImProfile) {
      this.myInfo = profile
    },
    setBlacklist(userIds: string[]) {
      this.blacklist = userIds
    },
    updateCallStatus(status: number) {
      this.is_call_status = status
    },
    resetUser() {
      this.myInfo = {}
      this.blacklist = []
    },
  },
})

export const useImGroup = defineStore('group', {
  state: () => ({ currentGroupProfile: {} as Partial<GroupProfile>, currentGroupMemberList: [] as GroupMember[], offset: 0 }),
  actions: {
    resetGroup() {
      this.$reset()
    },
  },
})

export const useImConversation = defineStore('conversation', {
  state: () => ({
    currentConversationID: '',
    currentConversation: {} as Partial<Conversation>,
    /** Oldest first. */
    currentMessageList: [] as ImMessage[],
    nextReqMessageID: '',
    isCompleted: false,
    isLoading: false,
  }),
  actions: {
    updateCurrentConversation(conversation: Conversation) {
      this.currentConversation = conversation
      this.currentConversationID = conversation.conversationID
    },
    resetCurrentConversation() {
      this.$reset()
    },
    unshiftMessageList(messages: ImMessage[]) {
      this.currentMessageList.unshift(...messages)
    },
    /** The next older page. One that arrives after a reset belongs to another conversation, and is dropped. */
    async getMessageList() {
      if (this.isCompleted) return toast('没有更多啦')
      if (this.isLoading) return toast('你拉的太快了', { ms: 500 })
      this.isLoading = true
      const list = this.currentMessageList
      const page = await im.history(this.currentConversationID, this.nextReqMessageID, PAGE_SIZE).catch((error: Error) => error)
      if (list !== this.currentMessageList) return
      this.isLoading = false
      if (page instanceof Error) return toast(page.message)
      this.nextReqMessageID = page.nextReqMessageID
      this.isCompleted = page.isCompleted
      this.unshiftMessageList(page.messageList)
    },
  },
})
