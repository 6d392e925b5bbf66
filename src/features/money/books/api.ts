import { main, type Numeric } from '@/core/endpoints'

/** The address of the partner's shop, where the member is signed in already. `status` 200 is its success. */
export const partnerLogin = main<void, { status: Numeric; data: { url: string } }>('/Vuvuradavo/login', { uncoded: true })

/** `pay_data` is the partner's payment record as it came, in JSON. */
export const bookOrder = main<{ pay_data: string }, { response_data: { sn: string } }>('/Vuvuradavo/order')
