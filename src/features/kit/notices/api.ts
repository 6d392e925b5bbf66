import { live, main, type Numeric } from '@/core/endpoints'

export const cancelQuestionnairePrompt = live('/Demand/DemandGuide/cancelPopup')

export interface ProfileCompletion {
  province_id: Numeric
  city_id: Numeric
  area_id: Numeric
  birthday?: string
  sex?: Numeric
}
export const completeProfile = live<ProfileCompletion>('/Demand/DemandGuide/setPerfectAccount')

export const openPointsGift = main<void, { integral: Numeric }>('/IntegralAll/openIntegralBox')
