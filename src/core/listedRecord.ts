import { computed } from 'vue'
import { keepCurrent } from './current'
import type { Paging } from './paging'

/** A record on a page of its own: at first as a list has handed it over, then as `list` has it, which is read again like any other. */
export function useListedRecord<Row extends { sn?: string }>(given: Row | undefined, list: Paging<Row>) {
  const listed = computed(() => list.rows.find(row => row.sn === given?.sn))
  if (given) keepCurrent(list.again)
  return {
    record: computed(() => listed.value ?? given),
    /** The whole list has been read, and holds it no longer. */
    gone: computed(() => list.page > 0 && list.rows.length >= list.count && !listed.value),
    again: list.again,
  }
}
