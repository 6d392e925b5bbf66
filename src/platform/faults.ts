import { PlatformError } from './basics'
import { toast } from './feedback'

/** The last stop of every error: what the phone or the connection did is told, anything else is a fault of ours. */
export function report(error: unknown) {
  if (error instanceof PlatformError) void toast(error.message)
  else console.error(error)
}
