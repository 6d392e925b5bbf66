import { computed, reactive, ref } from 'vue'
import { listOf } from '@/core/answers'
import { usePaging } from '@/core/paging'
import { contacts, type GroupLists, searchContacts } from '@/features/chat/groups/api'
import { Mode } from '@/features/chat/members/modes'
import { withLoading } from '@/platform/feedback'

const NO_GROUP = '@1111111111111'
const SECTIONS = { my_chat: '我的群聊', add_chat: '我加入的群聊', wei_chat: '未加入的群聊' }

/** The member's friends and groups, or after a search whoever it finds. The groups come whole with the first page. */
export function useContactSearch() {
  const typed = ref('')
  /** The mode of the rows that are shown; a failed search changes neither. */
  const mode = ref<Mode>(Mode.contacts)
  const groups = ref<Partial<GroupLists>>({})
  let keywords = ''
  let askedPage = 0

  const users = usePaging(
    paging => {
      askedPage = paging.page
      return (keywords ? searchContacts : contacts)({ ...paging, keywords, group_id: NO_GROUP })
    },
    {
      limit: 20,
      rows(answer) {
        if (askedPage === 1) groups.value = answer
        mode.value = keywords ? Mode.search : Mode.contacts
        return answer.data
      },
    },
  )

  function look(text: string) {
    keywords = typed.value = text
    return users.refresh()
  }

  return reactive({
    typed,
    mode,
    users,
    sections: computed(() =>
      Object.entries(SECTIONS)
        .map(([key, heading]) => ({ heading, rows: listOf(groups.value[key as keyof GroupLists]) }))
        .filter(({ rows }) => rows.length),
    ),
    search: () => withLoading('搜索中', look(typed.value)),
    showContacts: () => look(''),
  })
}
