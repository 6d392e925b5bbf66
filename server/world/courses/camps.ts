import { same } from '@/platform/basics'
import { daysAgo, state } from '../state'

export interface Camp {
  id: number
  title: string
  summary: string
  /** Unix seconds. */
  endsAt: number
  /** How many relatives one member may sign in. */
  places: number
  signedIn: { member: number; relative: { id: number; name: string; mobile: string } }[]
}

export const camps = state<Camp[]>(() => [
  {
    id: 1,
    title: '21天家庭疗愈营',
    summary: '和家人一起，练习好好说话',
    endsAt: daysAgo(-12.4),
    places: 3,
    signedIn: [{ member: 3, relative: { id: 1, name: '陈安', mobile: '13900000031' } }],
  },
  { id: 2, title: '好眠疗愈营', summary: '七个晚上，把睡眠找回来', endsAt: daysAgo(20), places: 2, signedIn: [] },
])
export const campById = (id: unknown) => camps().find(camp => same(camp.id, id))
