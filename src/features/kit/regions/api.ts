import { main, type Numeric } from '@/core/endpoints'

export interface Region {
  id: Numeric
  name: string
}

/** The regions one level below `id`; below 0 lie the provinces. */
export const regionsOf = main<{ id: Numeric }, { response_data: { lists: Region[] } }>('/Website/get_region')

/** A search reads every text field, also those not named here. Each may hold several forms, joined by commas. */
export interface City extends Region {
  py: string
}

export interface CityList {
  ver_no: Numeric
  hot_city: City[]
  /** May be empty when the version asked with is still current. */
  city: City[]
}
export const cityList = main<{ ver_no: Numeric }, { response_data: CityList }>('/Website/city_list')

export const areaAt = main<{ latitude: number; longitude: number }, { area_id: Numeric }>('/Website/adcode')
