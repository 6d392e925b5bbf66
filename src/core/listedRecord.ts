import { computed } from 'vue'
import { keepCurrent } from './current'
import type { Paging } from './paging'

/** A record on a page of its own: first as the opener handed it over, then as it stands in `list`, which is kept current. */
export function useListedRecord<Row extends { sn?: string }>(given: Row | undefined, list: Paging<Row>) {
  const listed = computed(() => list.rows.find(row => row.sn === given?.sn))
  if (given) keepCurrent(list.again)
  return {
    record: computed(() => listed.value ?? given),
    /** True once the whole list has been read and the record isn't in it. */
    gone: computed(() => list.page > 0 && list.rows.length >= list.count && !listed.value),
    again: list.again,
  }
}
