import { listOf } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { same } from '@/platform/basics'
import { storage } from '@/platform/storage'
import { type City, type CityList, cityList } from './api'

/** `area_id` is 0 where the server doesn't know the area. */
export interface CityChoice {
  city: string
  area_id: Numeric
}

const storedList = () => storage.get<Partial<CityList>>('citys_list')

/** The server sends the cities again only when the stored ones are out of date. */
export const useCities = () =>
  useLoading(
    () => cityList({ ver_no: (listOf(storedList()?.city).length && storedList()?.ver_no) || 0 }),
    ({ response_data: sent }) => {
      if (listOf(sent?.city).length) storage.set('citys_list', sent)
      return listOf(storedList()?.city)
    },
  )

export const sectionsOf = (cities: City[]) =>
  [...'ABCDEFGHJKLMNPQRSTWXYZ']
    .map(letter => ({ letter, rows: cities.filter(city => city.py?.[0]?.toUpperCase() === letter) }))
    .filter(section => section.rows.length)

export const citiesMatching = (cities: City[], typed: string) =>
  cities.filter(city =>
    Object.values(city).some(field => typeof field === 'string' && field.split(',').some(form => form.startsWith(typed.trim()))),
  )

/** The newest first. */
export const recentCities = () => listOf(storage.get<City[]>('Visit_key'))

export const rememberCity = (city: City) =>
  storage.set('Visit_key', [city, ...recentCities().filter(other => !same(other.id, city.id))])
