/** What one may be certified as. The number is the application's `verif_type`, and later one of the member's `verify_types`. */
export interface CertificationKind {
  title: string
  /** Asks for fields of expertise. */
  tags?: boolean
  /** Asks for the post held. */
  post?: boolean
  /** The certificate that it can't do without. */
  certificate?: { label: string; missing: string }
  /** Takes no further documents. */
  plain?: boolean
}

const UNNAMED = '认证信息'
const titled = (name: string) => ({ label: `${name}证书认证`, missing: `请上传${name}证书` })
const proven = (name: string) => ({ label: `${name}相关证件`, missing: `请上传${name}证书` })

export const LISTENER = 5

const KINDS: Record<number, CertificationKind> = {
  1: { title: '二级咨询师认证', tags: true, certificate: titled('二级心理咨询师') },
  2: { title: '三级咨询师认证', tags: true, certificate: titled('三级心理咨询师') },
  3: { title: 'Belvane催眠高级认证', tags: true, certificate: titled('Belvane催眠高阶') },
  4: { title: '精神科医师认证', post: true, certificate: proven('精神科医师') },
  [LISTENER]: { title: '倾听者认证', tags: true, plain: true },
  6: { title: '危机干预小组成员认证' },
  8: { title: '推荐认证' },
  9: { title: '大咖认证' },
  10: { title: '塔罗师认证', certificate: proven('塔罗师') },
  11: { title: UNNAMED, certificate: proven('欧卡') },
  12: { title: UNNAMED, certificate: proven('笔迹分析') },
  13: { title: UNNAMED, certificate: proven('数字能量') },
}

export const kindOf = (verif_type: unknown) => KINDS[Number(verif_type)] ?? { title: UNNAMED }

export const SHORTEST_INTRODUCTION = 50
