import { ref, watch } from 'vue'

/** What a field edits: it starts from the room's value, and follows whenever that changes. */
export function useSettingDraft(saved: () => string) {
  const draft = ref(saved())
  watch(saved, value => (draft.value = value))
  return draft
}
