import { live, type Numeric } from '@/core/endpoints'

/** `look_id` is 0 for a new viewing, else what the last answer gave. */
export const viewingLog = live<{ project_id: Numeric; project_class_id: Numeric; look_id: Numeric }, { look_id: Numeric }>(
  '/api/project/projectLookLogs',
)

/** In seconds; empty before anything has played. */
export const viewingPosition = live<{ project_id: Numeric; class_id: Numeric; currenttime: Numeric; duration: Numeric }>(
  '/api/Guide/setRecordDuration',
)

/** On a host of its own: takes a video as the field "file", and answers with its `url`. */
export const VIDEO_UPLOAD = '/Admin/Uploads/ajax_upload_layui/type/3'
