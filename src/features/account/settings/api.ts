import { rest } from '@/core/endpoints'

/** Deletes the account for good. */
export const cancelAccount = rest('/user/user/user_logged')
