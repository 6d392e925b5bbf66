import { live, type Numeric } from '@/core/endpoints'

/** How many needs the counsellor is serving; above 0, `msg` asks whether to take another. */
export const needsInService = live<void, { count: Numeric }>('/Demand/DemandManagement/serviceDemand')

export const claimNeed = live<{ id: Numeric; gradetype: Numeric }>('/Demand/DemandManagement/ClaimDemand')
