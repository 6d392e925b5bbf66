interface Place {
  province_name?: string
  city_name?: string
  area_name?: string
}

/** From the largest to the smallest. 北京 with its one city 北京市 is named once. */
export const placeNames = ({ province_name = '', city_name = '', area_name = '' }: Place) =>
  [city_name.startsWith(province_name) ? '' : province_name, city_name, area_name].filter(Boolean)
