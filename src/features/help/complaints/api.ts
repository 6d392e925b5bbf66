import { main, type Numeric } from '@/core/endpoints'

export interface Reason {
  id: Numeric
  name: string
}

export const REASONS: Reason[] = ['色情低俗', '政治敏感', '造谣传谣', '涉嫌欺诈', '违法犯罪', '垃圾广告', '其他'].map(
  (name, index) => ({ id: index + 1, name }),
)

/** `type` is the kind of thing that `object_id` names, `title` the reason's name; `thumb` holds the addresses of up to three pictures. */
export const fileComplaint = main<{ type: Numeric; object_id: Numeric; title: string; info: string; thumb: string }>(
  '/Article/article_report',
  { once: 'untilHeard' },
)
