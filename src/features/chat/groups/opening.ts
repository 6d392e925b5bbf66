import type { Numeric } from '@/core/endpoints'
import { openChat } from '@/features/kit/sending/openChat'
import { toGroup } from '@/features/kit/sending/targets'
import { same } from '@/platform/basics'
import { settings } from '@/platform/settings'

/** The reading service's groups open in the chat's reading mode. */
export const openGroupChat = (groupID: string, ownerID: Numeric | undefined) =>
  openChat(toGroup(groupID), same(ownerID, settings.readingAccount) ? { isTarot: 1 } : {})
