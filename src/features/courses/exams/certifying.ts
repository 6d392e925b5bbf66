import { succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { oneAtATime } from '@/core/taps'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { examCertificate, totalCertificate } from './api'

export const openCertificates = () => pages.open('/pages/min/writeWork/certificatelist')

/** Has an exam's certificate generated, or the total one, and then opens the list of certificates. */
export function useCertifying() {
  const page = usePage()
  return oneAtATime(async (of: { guide_id?: Numeric } | 'total') => {
    const asked = of === 'total' ? totalCertificate() : examCertificate({ guide_id: of.guide_id })
    if (!succeeded(await withLoading('证书生成中', asked))) return
    void toast('证书生成成功', { icon: 'success' })
    page.laterIfOnTop(300, openCertificates)
  })
}
