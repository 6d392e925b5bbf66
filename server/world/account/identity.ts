import type { Member } from './members'

/** Whoever is verified signs with no other name or number. `number` is left out where a form doesn't ask for it. */
export const isSignedBy = ({ name, cardid }: Member, signed: string, number = cardid) =>
  !cardid || (signed.trim() === name && number.toUpperCase() === cardid.toUpperCase())

export const OTHER_IDENTITY = '姓名或身份证号与实名信息不一致'
