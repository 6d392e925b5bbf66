import { rest } from '@/core/endpoints'

export const acceptInstantOrder = rest<{ sn: string }>('/suborder/suborder/accept_suborder', { once: 'untilHeard' })
