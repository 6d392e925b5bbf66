/** The grades of counsellor that a need can be published for, with their prices in CNY for an hour. */
export const NEED_TIERS = [
  { id: 1, type_id: 1, grade_name: '倾听师', grade_desc: '受过倾听训练，陪你把心里的话说完', price_list: [60, 80, 100] },
  { id: 4, type_id: 2, grade_name: '心理咨询师', grade_desc: '持证执业，和你一起理清眼前的困扰', price_list: [120, 150, 180] },
  { id: 7, type_id: 3, grade_name: '资深咨询师', grade_desc: '个案经验丰富，适合反复出现的困扰', price_list: [200, 260, 320] },
  { id: 13, type_id: 4, grade_name: '专家咨询师', grade_desc: '从业十年以上，擅长复杂的议题', price_list: [400, 500, 600] },
]

export const TIERS_EXPLAINED = '<p>选择咨询师等级和每小时的价格。无人接单时可随时结束匹配，<b>费用全额退回</b>。</p>'
/** Stands before `TIERS_EXPLAINED` while no counsellor is online. */
export const NOBODY_THERE = '<p>现在没有咨询师在线，有人接单会马上告诉您。</p>'

/** In fen. */
export const feeFor = (hourlyCny: number, seconds: number) => Math.round((hourlyCny * 100 * seconds) / 3600)
