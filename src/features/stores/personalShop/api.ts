import { main, type Numeric } from '@/core/endpoints'

/** `is_equity` 1: the member may run a personal shop. */
export const shopStatus = main<void, { is_equity: Numeric }>('/SmallShop/getMyShopStatus')
