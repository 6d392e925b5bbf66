import { main, type Numeric } from '@/core/endpoints'

interface AddressFields {
  name: string
  mobile: string
  province_id: Numeric
  city_id: Numeric
  area_id: Numeric
  /** Street and house number. */
  address_detail: string
}

export interface DeliveryAddress extends AddressFields {
  address_id: Numeric
  province_name: string
  city_name: string
  area_name: string
  /** `IS_DEFAULT`, or any other value. */
  is_default: Numeric
}
export const IS_DEFAULT = 2

export const deliveryAddresses = main<void, { data: DeliveryAddress[] }>('/IntegralAll/getMyAddressList')
/** Where goods are sent. Refused where the member has chosen none. */
export const defaultAddress = main<void, { data: DeliveryAddress }>('/IntegralAll/getDefault')
export const makeDefault = main<{ address_id: Numeric }>('/IntegralAll/setDefault')
export const addAddress = main<AddressFields>('/IntegralAll/addMyAddress', { once: 'untilHeard' })
export const editAddress = main<AddressFields & { address_id: Numeric }>('/IntegralAll/editMyAddress')
export const deleteAddress = main<{ address_id: Numeric }>('/IntegralAll/delMyAddress', { once: 'untilHeard' })

export const isReceiversMobile = (mobile: string) => /^1[3-9]\d{9}$/.test(mobile)
