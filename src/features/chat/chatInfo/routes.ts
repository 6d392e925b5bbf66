import { pages } from '@/platform/pages'

export const Screen = { management: 2, profile: 4 } as const

export const openManagement = (groupID: string, type: number) => pages.open('/TUIKit/TUI-Personal/Management', { groupID, type })

export const report = (id: string) => pages.open('/pages/min/yisuse/jubao', { type: 12, id })
