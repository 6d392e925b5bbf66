import { main, type Numeric } from '@/core/endpoints'
import type { PlacedOrder } from '@/features/courses/purchase/api'

/** The reduction that a sum earns. The sum is in fen, the reply's `price` in CNY. */
export const fullReduction = main<{ price: number }, { price: Numeric; txt: string }>('/ProjectCart/calculatePrice')

/** `projectids` are joined by commas. */
export const cartOrder = main<{ projectids: string; bargain_id: Numeric }, { response_data: PlacedOrder }>(
  '/ProjectCart/create_order',
)

export const clearCart = main('/ProjectCart/clearCart')
