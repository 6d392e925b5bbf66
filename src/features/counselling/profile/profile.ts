import { computed, reactive, ref } from 'vue'
import { quietly, SILENT, succeeded } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { noticeLater } from '@/core/reports'
import { currentMember } from '@/core/session'
import { pause } from '@/core/time'
import { type CounsellorProfile, counsellorProfile, Pattern } from '@/features/counselling/counsellors/api'
import { privilegeState } from '@/features/counselling/privileges/api'
import { publicGroups } from '@/features/kit/people/api'
import { switchFollow } from '@/features/kit/people/following'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { usePage } from '@/platform/pages'
import { appointmentStatus, profileVisit } from './api'

/** Milliseconds that the first drawing waits for the groups and privileges, whose entries would push the page down. */
const SIDE_PATIENCE = 800

async function refreshAppointment(person: CounsellorProfile) {
  if (!person.roomnumber || !Number(person.appointment)) return
  const answer = await quietly(appointmentStatus({ roomnumber: person.roomnumber }))
  if (!answer || !succeeded(answer, { loggedOut() {} }) || !same(answer.type, 2)) return
  if (same(answer.is_appointment, 1)) Object.assign(person, answer.isyy, { appointment: 1 })
  else if (same(answer.is_appointment, 0)) person.appointment = 2
}

/** The member whom the page shows, read anew whenever it comes to the front. */
export function useProfile() {
  const page = usePage<'/pages/new_counsel/consult/consult_details'>()
  const member_id = Number(page.query.member_id) || (currentMember()?.id ?? '')
  const record = useLoading(
    () => counsellorProfile({ member_id }),
    answer => answer.data,
  )
  const groups = useLoading(
    () => publicGroups({ member_id }),
    answer => answer.data?.length,
    SILENT,
  )
  const privileges = useLoading(
    () => privilegeState({ member_id }),
    answer => answer,
    SILENT,
  )
  const complete = ref(false)

  page.onLoad(() => {
    void quietly(profileVisit({ member_id }))
    noticeLater()
  })
  page.onShow(async () => {
    if (record.value) void refreshAppointment(record.value)
    const sides = Promise.all([groups.again(), privileges.again()])
    await record.again()
    await Promise.race([sides, pause(SIDE_PATIENCE)])
    complete.value = true
  })

  // The posts below have follow buttons of their own.
  events.on('follow_switched', id => {
    const person = record.value
    if (!person || !same(id, member_id)) return
    const follows = same(person.is_follow, 2)
    Object.assign(person, { is_follow: follows ? 1 : 2, fensi: Math.max(0, Number(person.fensi ?? 0) + (follows ? 1 : -1)) })
  })
  function follow() {
    const following = same(record.value?.is_follow, 2)
    return switchFollow(member_id, following, { untyped: true, busy: '加载中', done: following ? '关注成功' : undefined })
  }

  return reactive({
    member_id,
    record,
    complete,
    follow,
    rescore: (avgscore?: string) => Object.assign(record.value ?? {}, { avgscore }),
    groupCount: computed(() => groups.value ?? 0),
    privileges: computed(() => privileges.value ?? {}),
    isOwn: computed(() => same(member_id, currentMember()?.id)),
    isCounsellor: computed(() => same(record.value?.pattern, Pattern.counsellor)),
  })
}

export type Profile = ReturnType<typeof useProfile>
