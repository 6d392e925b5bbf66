import { isOk, quietly, reasonOf } from '@/core/answers'
import { NO_CONNECTION } from '@/core/loading'
import { streamAddresses } from '@/features/live/entry/api'
import { PlatformError } from '@/platform/basics'

/** Asks for a stream's address and uses it. Gives the reason why that failed, in words for the person, or nothing. */
export async function withAddress(of: Parameters<typeof streamAddresses>[0], use: (address: string) => Promise<unknown>) {
  const answer = await quietly(streamAddresses(of))
  if (!answer) return NO_CONNECTION
  if (!isOk(answer) || !answer.data?.webrtc) return reasonOf(answer)
  try {
    await use(answer.data.webrtc)
  } catch (error) {
    if (!(error instanceof PlatformError)) throw error
    return error.message
  }
}
