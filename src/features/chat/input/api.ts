import { main } from '@/core/endpoints'

/** A check-in photo: `url_image` is the picture with its stamp. */
export const stampPhoto = main<{ group_id: string; image: string }, { url_image: string }>('/GroupWatermark/save')
