import * as api from '@/features/courses/practical/api'
import { forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { courses } from '@server/world/courses/courses'
import { certificatesOf, TOTAL_CERTIFICATE } from '@server/world/courses/exams'
import { state } from '@server/world/state'
import type { Member } from '@server/world/account/members'

examples({
  '/pages/min/Practical/index': {},
  '/pages/min/Practical/Equityrules/index': {},
  '/pages/min/Practical/GenerateTotal': { as: '13800000211' },
})

forMembers(api.recommendedCourses, () => ({
  data: courses()
    .filter(course => course.practical)
    .map(({ id, kind, picture, title }) => ({ id, project_type: kind, cover_thumb: picture, title })),
}))

/** By member. */
const applications = state(() => new Map<number, api.CertificateApplication>())

function whyNotCertified(member: Member) {
  const passed = certificatesOf(member).some(({ id, earned }) => id === TOTAL_CERTIFICATE && earned)
  if (!passed) return refuse('您还有章节考试未通过，全部通过后即可申请证书')
  if (applications().has(member.id)) return refuse('您已提交过申请，证书正在制作中')
}

forMembers(api.certificateCondition, (_, member) => whyNotCertified(member))

forMembers(api.applyForCertificate, ({ name, sex, mobile, address, id_number, thumb }, member) => {
  const refusal = whyNotCertified(member)
  if (refusal) return refusal
  if (![name, mobile, address, thumb].every(text => text.trim()) || !['1', '2'].includes(sex)) return refuse('请填写完整的信息')
  if (!/^\d{17}[\dXx]$/.test(id_number)) return refuse('身份证号不正确')
  applications().set(member.id, { name, sex, mobile, address, id_number, thumb })
})
