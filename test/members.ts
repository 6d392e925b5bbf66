/** The seeded members, by mobile number. */
export const CLIENT = '13800000001'
export const COUNSELLOR = '13800000002'
export const ANCHOR = '13800000003'
export const NEWCOMER = '13800000004'
export const FACE_CHECK_DUE = '13800000005'
export const NO_IDENTITY = '13800000006'
export const REFUSED = '13800000007'
