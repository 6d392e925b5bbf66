import { newArchive } from '@/features/counselling/visitors/archiveForm'
import { state } from '../state'

/** By member; `content` is the form as JSON text. */
export const archives = state(() => new Map([[201, { id: 1, content: JSON.stringify(newArchive(['25-35岁', '女', '双鱼座'])) }]]))

export const archiveIdOf = (memberId: number) => archives().get(memberId)?.id ?? 0
