import { PlatformError } from './basics'
import { bdToWgs, type Point, wgsToGcj } from './coordinates'
import { device } from './device'
import { http } from './http'
import { launch } from './launch'
import { onLocalServer, settings } from './settings'

export interface Address {
  province: string
  city: string
  district: string
  street: string
}

const locate = () =>
  new Promise<Point>((found, failed) =>
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => found(coords),
      error =>
        failed(
          error.code === error.PERMISSION_DENIED
            ? new PlatformError('refused', '未开启定位权限')
            : new PlatformError('unavailable', '定位失败，请稍后再试'),
        ),
      { maximumAge: 60_000, timeout: 15_000 },
    ),
  )

async function addressAt(point: Point) {
  if (!onLocalServer()) return undefined
  const reply = await http.send({ url: '/local/address', form: point }).catch(() => undefined)
  return (reply?.body as { address?: Address } | null | undefined)?.address
}

/** GCJ-02. The address is missing where nobody can name the place. */
export async function position(): Promise<Point & { address?: Address }> {
  const point = wgsToGcj(await launch.whileAsked(locate()))
  return { ...point, address: await addressAt(point) }
}

/** Shows a place on a map, outside the app. Its coordinates are BD-09, as the servers have them. */
export function openMap(o: Point & { name: string }) {
  const { latitude, longitude } = bdToWgs({ latitude: Number(o.latitude), longitude: Number(o.longitude) })
  device.openOutside(
    settings.mapLink
      .replaceAll('{latitude}', latitude.toFixed(6))
      .replaceAll('{longitude}', longitude.toFixed(6))
      .replaceAll('{name}', encodeURIComponent(o.name)),
  )
}
