import { main, type Numeric, rest } from '@/core/endpoints'

/** How clients reach a counsellor. Each switch is 1 on, 2 off. */
export interface ConsultOpenSettings {
  is_open_now?: Numeric
  isauto?: Numeric
  iscoupons?: Numeric
  /** The daily listening time, "HH:MM:SS"; 0 when it isn't set. */
  open_time1?: Numeric
  open_time2?: Numeric
  /** Day numbers joined by commas; 0 is Sunday. */
  open_week?: Numeric
}

/** `txt` tells a counsellor whose listening is off what that means. */
export const openSettings = main<void, { data: ConsultOpenSettings; txt: string }>('/User/getMyOpenSet')
/** `txt` says what still keeps clients from finding whoever has just begun to listen. */
export const setListening = main<ConsultOpenSettings, { txt?: string }>('/User/setMyOpen')
export const setAutoAccept = main<ConsultOpenSettings>('/User/SetAuto')
export const setVouchers = main<ConsultOpenSettings>('/User/SetCoupons')

/** One field of the member's own record. */
export const memberField = rest<{ field: 'is_slow' }, { response_data: Numeric }>('/user/user/finduser')
