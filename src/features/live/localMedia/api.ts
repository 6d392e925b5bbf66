import { live, type Numeric } from '@/core/endpoints'

export const MediaType = { video: 1, audio: 2 } as const

/** A file of the anchor's own that can be played into a live. */
export interface MediaFile {
  id: Numeric
  file_name?: string
  file_url?: string
  /** A `MediaType`. */
  file_type: Numeric
}

export const mediaFiles = live<void, { data: MediaFile[] }>('/lives/TrtcIngest/fileList')
export const addMediaFile = live<{ file_url: string; file_name: string }, { data: Pick<MediaFile, 'id' | 'file_type'> }>(
  '/lives/TrtcIngest/fileAdd',
)
export const deleteMediaFile = live<{ id: Numeric }>('/lives/TrtcIngest/fileDelete', { once: 'untilHeard' })
