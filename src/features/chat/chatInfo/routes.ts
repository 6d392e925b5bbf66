import { openComplaint } from '@/features/kit/routes/openers'
import { pages } from '@/platform/pages'

export const Screen = { management: 2, profile: 4 } as const

export const openManagement = (groupID: string, type: number) => pages.open('/TUIKit/TUI-Personal/Management', { groupID, type })

export const report = (id: string) => openComplaint('chat', id)
