/** Satellites give WGS-84; maps of mainland China use GCJ-02, and the servers' places BD-09 on top of that. */
export interface Point {
  latitude: number
  longitude: number
}

const { PI, abs, atan2, cos, hypot, sin, sqrt } = Math
/** The Krasovsky ellipsoid. */
const RADIUS = 6_378_245
const ECCENTRICITY_SQUARED = 0.006_693_421_622_965_943

export function wgsToGcj({ latitude, longitude }: Point): Point {
  if (longitude < 72.004 || longitude > 137.8347 || latitude < 0.8293 || latitude > 55.8271) return { latitude, longitude }
  const x = longitude - 105
  const y = latitude - 35
  const wave = (of: number, ...terms: [size: number, period: number][]) =>
    (terms.reduce((sum, [size, period]) => sum + size * sin((of * PI) / period), 0) * 2) / 3
  const shared = 0.1 * x * y + wave(x, [20, 1 / 6], [20, 1 / 2])
  const north = -100 + 2 * x + 3 * y + 0.2 * y * y + 0.2 * sqrt(abs(x)) + shared + wave(y, [20, 1], [40, 3], [160, 12], [320, 30])
  const east = 300 + x + 2 * y + 0.1 * x * x + 0.1 * sqrt(abs(x)) + shared + wave(x, [20, 1], [40, 3], [150, 12], [300, 30])

  const angle = (latitude * PI) / 180
  const bulge = 1 - ECCENTRICITY_SQUARED * sin(angle) ** 2
  return {
    latitude: latitude + (north * 180 * bulge ** 1.5) / (RADIUS * (1 - ECCENTRICITY_SQUARED) * PI),
    longitude: longitude + (east * 180 * sqrt(bulge)) / (RADIUS * cos(angle) * PI),
  }
}

/** BD-09 coordinates as WGS-84, right to a few metres. */
export function bdToWgs(place: Point): Point {
  const x = place.longitude - 0.0065
  const y = place.latitude - 0.006
  const turn = (PI * 3000) / 180
  const distance = hypot(x, y) - 0.00002 * sin(y * turn)
  const angle = atan2(y, x) - 0.000003 * cos(x * turn)
  const gcj = { latitude: distance * sin(angle), longitude: distance * cos(angle) }
  const twice = wgsToGcj(gcj)
  return { latitude: 2 * gcj.latitude - twice.latitude, longitude: 2 * gcj.longitude - twice.longitude }
}
