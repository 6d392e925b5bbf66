import type { Numeric } from '@/core/endpoints'
import { placeNames } from '@/features/kit/regions/places'
import type { StorePlace } from './api'

const wordFor = (words: Record<string, string>) => (code: Numeric | undefined) => words[String(code)] ?? ''

/** `weight` */
export const levelName = wordFor({ 1: '一级工作室', 2: '二级工作室', 3: '三级工作室' })
/** `verif_status` */
export const reviewName = wordFor({ 1: '审核中', 2: '已通过', 3: '未通过' })
/** `is_self` */
export const openStateName = wordFor({ 1: '营业中', 2: '未营业' })

export const regionOf = (place: StorePlace) => placeNames(place).join('')
export const addressOf = (place: StorePlace) => regionOf(place) + (place.address ?? '')

/** Servers write no service time as "0.00" and a unit. */
export const hasServed = (time: string | undefined) => parseFloat(time ?? '') > 0
