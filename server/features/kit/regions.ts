import { areaAt, cityList, regionsOf } from '@/features/kit/regions/api'
import { answer, refuse } from '@server/frame'
import { cities, cityAt, regionsIn } from '@server/world/kit/regions'

const VERSION = '3'
const HOT = ['北京', '上海', '广州', '深圳', '杭州', '成都']

const listed = cities
  .map(({ id, name, syllables }) => ({
    id,
    name: name.replace(/市$/, ''),
    py: syllables.join(''),
    forms: [name, syllables.map(syllable => syllable[0]).join('')].join(),
  }))
  .sort((a, b) => a.py.localeCompare(b.py))

answer(regionsOf, ({ id }) => ({ response_data: { lists: regionsIn(id) } }))

answer(cityList, ({ ver_no }) => ({
  response_data: {
    ver_no: VERSION,
    hot_city: listed.filter(city => HOT.includes(city.name)),
    city: ver_no === VERSION ? [] : listed,
  },
}))

answer(areaAt, ({ latitude, longitude }) => {
  const city = cityAt(Number(latitude), Number(longitude))
  return city ? { area_id: city.id } : refuse('暂未收录该地区')
})
