/** What travels as `pay_type`. `newCard` marks the row that leads to the add-card page, and is never sent. */
export const PayType = { wechat: 1, alipay: 2, earnings: 3, coins: 4, card: 7, newCard: 99 } as const
