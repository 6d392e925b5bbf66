import type { Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { usePage } from '@/platform/pages'
import { memberIdentity } from './api'

/** Who a member is, by their id. An address could pair that id with anybody's name and face. */
export function usePerson(member_id: Numeric | undefined) {
  const person = useLoading(
    () => memberIdentity({ member_id }),
    ({ data }) => data && { name: data.nickname || '未知', face: data.head_img },
  )
  if (member_id) usePage().onLoad(person.again)
  return person
}
