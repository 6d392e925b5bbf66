import { permittedOnAndroid } from '@/features/permissions/permitted'
import { modal } from '@/platform/feedback'

/** What the forms' picture grids have in common. */
export const attaching = {
  before: () => permittedOnAndroid('WRITE_EXTERNAL_STORAGE'),
  onFailed: (error: Error) => modal({ text: error.message, cancel: false }),
}
