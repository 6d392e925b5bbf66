import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { ArticleListItem, CaseListItem } from '@/features/articles/api'
import type { VideoWork, Work } from '@/features/works/api'

export const FavouriteKind = { all: 0, post: 1, video: 2, service: 3, package: 4, course: 5, case: 6 } as const

/** `type_id`, a `FavouriteKind`, says which of the fields are filled. */
export type Favourite = ArticleListItem & Work & VideoWork & CaseListItem

export const favourites = main<{ type: number } & PageFields, { data: Favourite[]; count: Numeric }>('/Article/getMyCollection')
