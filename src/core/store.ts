import { defineStore } from 'pinia'
import { storage } from '@/platform/storage'
import type { UserInfo } from './member'

/** What pages share about this run of the app. Addresses stand in `settings`, platform and version in `device`. */
export const useInitdata = defineStore('initdata', {
  state: () => ({
    im_hasLogin: false,
    /** The record as it was last stored in this run; `currentMember()` also knows that of an earlier run. */
    userInfo: {} as Partial<UserInfo>,
    /** Unix seconds. */
    call_start_time: 0,
    /** The deposit was paid during this run. */
    pay_security_status: false,
    /** The IM signature that the server issued last. */
    Sig: '',
  }),
  actions: {
    setUserInfo(record: UserInfo) {
      this.userInfo = { ...record }
      storage.set('userInfo', record)
    },
    set_im_hasLogin(loggedIn: boolean) {
      this.im_hasLogin = loggedIn
    },
    set_call_start_time(seconds: number) {
      this.call_start_time = seconds
    },
    set_pay_security_status(paid: boolean) {
      this.pay_security_status = paid
    },
  },
})

/** The course cart's counters: courses in it, and the price and number of those selected. */
export const useCart = defineStore('cart', {
  state: () => ({ coursenum: 0, totlePrice: 0, gouxuanNum: 0 }),
  actions: {
    updateCoursenumadd() {
      this.coursenum++
    },
    updateCoursenumsub() {
      this.coursenum--
    },
    getCoursenumsub(count: number) {
      this.coursenum = count
    },
    updateTotlePrice(total: number) {
      this.totlePrice = total
    },
    updateGouxuanNum(count: number) {
      this.gouxuanNum = count
    },
  },
})
