import { toast } from '@/platform/feedback'

/** What must hold, and what to say when it doesn't. */
export type Check = readonly [holds: unknown, otherwise: string]

/** A form's checks in their order: the first that fails is told. */
export function passes(...checks: Check[]) {
  const failed = checks.find(([holds]) => !holds)
  if (failed) void toast(failed[1])
  return !failed
}
