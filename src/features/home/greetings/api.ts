import { main } from '@/core/endpoints'

/** The answer's `code`. A holiday brings its picture. */
export const Occasion = { holiday: 1, birthday: 2 } as const

export const todaysOccasion = main<void, { response_data: { thumb: string } }>('/User/get_holiday_log')
