import { main, type Numeric } from '@/core/endpoints'

/** The member's points at the sister service. `code` 0: they hold none that could be exchanged. */
export const sisterPoints = main<void, { integral: Numeric }>('/IntegralAll/getRozavodIntegral')
