/** A live is reserved, and given up again, over other endpoints for each kind. */
import { stepOn } from '@/core/current'
import type { Numeric, Outcome } from '@/core/endpoints'
import { toast } from '@/platform/feedback'
import { cancelInteractiveReservation, cancelPushedReservation, reserveInteractiveLive, reservePushedLive } from './api'

export interface Reservable {
  id: Numeric
  roomnumber?: string
  /** The member's reservation. */
  reservation?: Numeric
}

export interface ReservationRoad {
  reserve(live: Reservable, calendarId: Numeric): Promise<Outcome>
  cancel(live: Reservable): Promise<Outcome>
}

export const interactiveLive: ReservationRoad = {
  reserve: ({ id, roomnumber = '' }, calendar_id_yh) =>
    reserveInteractiveLive({ groupid: roomnumber, calendar_id_yh, log_id: id }),
  cancel: ({ id, roomnumber = '' }) => cancelInteractiveReservation({ log_id: id, groupid: roomnumber }),
}

export const pushedLive: ReservationRoad = {
  reserve: ({ id, roomnumber }, calendar_id_yh) => reservePushedLive({ roomnumber, calendar_id_yh, appointment_id: id }),
  cancel: ({ id, roomnumber, reservation }) => cancelPushedReservation({ roomnumber, appointment_id: id, log_id: reservation }),
}

/** Reads the page's record again with `load`. True: it is reserved, and the member knows. */
export async function reserve(road: ReservationRoad, live: Reservable, load: () => Promise<unknown>, calendarId: Numeric = 1) {
  const done = await stepOn(load, road.reserve(live, calendarId))
  if (done) void toast('预约成功')
  return done
}
