import { main, type Numeric } from '@/core/endpoints'

export interface Column {
  column_title?: string
  column_img?: string
  /** A route with its query. */
  column_url?: string
  /** 1: the route is a tab. */
  column_introduce?: Numeric
}

/** The home tab's icon row and icon strip, and the grid of the category search. */
export const ColumnType = { row: 1, strip: 2, categorySearch: 3 } as const

export const columnList = main<{ column_type: number }, { response_data: Column[] }>('/Column/getColumnList')
