import { SMS_CODE } from './members'
import { state } from '../state'

/** The answer that each mobile number owes to its arithmetic question. */
export const expectedAnswers = state(() => new Map<string, string>())

/** No SMS leaves the machine: the code is always the same. */
export const isSmsCode = (code: string) => code === SMS_CODE
