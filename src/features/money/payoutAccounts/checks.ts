import type { Check } from '@/core/checks'
import type { AlipayAccount } from './api'

export const MOBILE_OR_MAIL = /^(?:1[3-9]\d{9}|[a-zA-Z\d._-]*@[a-zA-Z\d.-]{1,10}\.[a-zA-Z\d]{1,20})$/

export const alipayChecks = ({ alipay_account, alipay_name }: AlipayAccount): Check[] => [
  [MOBILE_OR_MAIL.test(alipay_account), '请填写正确的手机号或者邮箱'],
  [alipay_name, '支付宝姓名不能为空'],
  [alipay_name.length >= 2, '支付宝姓名不能少于2位'],
]

export const pinChecks = (old: string, fresh: string, again: string): Check[] => [
  [![old, fresh, again].includes(' '.repeat(6)), '不能输入空格'],
  [old !== fresh && old !== again, '旧密码与新密码不能一致'],
  [/^\d{6}$/.test(fresh), '支付密码为6位数字！'],
  [again, '密码不能为空'],
  [again === fresh, '俩次输入新密码不匹配'],
]
