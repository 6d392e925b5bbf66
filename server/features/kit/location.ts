import type { Address } from '@/platform/location'
import { app } from '@server/frame'
import { cityAt, regionById, regionsIn } from '@server/world/kit/regions'

/** Plays the map service. It knows only where cities lie, so it names each one's first district and no street. */
app.post('/local/address', async context => {
  const sent = new URLSearchParams(await context.req.text())
  const city = cityAt(Number(sent.get('latitude')), Number(sent.get('longitude')))
  const address: Address | undefined = city && {
    province: regionById(city.pid)?.name ?? '',
    city: city.name,
    district: regionsIn(city.id)[0]?.name ?? '',
    street: '',
  }
  return context.json({ address })
})
