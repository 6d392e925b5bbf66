/**
 * What makes each kind of record what it is. A server may leave out all else, and no screen may then show a word such as
 * "undefined". These are the kinds that most screens read, with the ends of the paths that give them.
 */
const KINDS: Record<string, { from: string[]; has: string }> = {
  member: { from: ['user_info'], has: 'id mobile nickname' },
  person: { from: ['getMemberIdentity', 'getIdentity', 'facultyList'], has: 'id member_id nickname menu menu_id menu_name' },
  order: {
    from: ['myAllOrder', 'my_order_list', 'mySaleAllOrder', 'sale_detail_list'],
    has: 'id member_id order_status sn state title to_member_id total_price total_prices type',
  },
  counsellor: {
    from: ['get_subscribe_list', 'getDiscountZoneSubscribe', 'getOther'],
    has: 'id is_type member member_id name price title',
  },
  service: { from: ['subscribe_info', 'package_info'], has: 'id member_id member_name price title' },
  course: {
    from: ['getClassProject', 'project_lists', 'getHotProject', 'getDiscountZoneProject'],
    has: 'id price project_type title',
  },
  coursePage: { from: ['project_info'], has: 'groups id member member_id price project_type title' },
  class: {
    from: ['get_course_list', 'my_course_list', 'getClassInfoV1', 'BelvProjectOrderList'],
    has: 'id order_id order_status pid price status title',
  },
  live: {
    from: ['getLiveList', 'myLiveList', 'getMemberLiveStatus', 'liveDetail', 'live_info'],
    has: 'groupid id is_live live_info log_id member_id price roomnumber roomtitle title type',
  },
  coupon: {
    from: ['my_coupons_list', 'my_use_coupons_list', 'coupons_sell_list'],
    has: 'bukeyong id keyong price status tiyan title type',
  },
  bill: { from: ['getMyWalletList', 'getMyWalletInfo'], has: 'amount id money title type' },
  notice: { from: ['notice_log', 'notice_list', 'notice_info', 'getSubscribeNotice'], has: 'content id title type' },
  article: {
    from: ['article_list_new_new', 'article_info', 'getNewsList', 'my_dynamic'],
    has: 'article_id id json member_id type',
  },
  case: { from: ['caseInfoV1', 'getCaseListDataV1'], has: 'case_id case_title id member_id' },
  store: { from: ['store_list', 'store_info', 'getMyStore', 'getStore'], has: 'id name store_type' },
  storeOrder: {
    from: ['store_order', 'store_order_sub', 'store_account'],
    has: 'amount id order_status sn store_amount store_amount_list total_price',
  },
  need: { from: ['getDemandList'], has: 'id member_id price sn status title' },
  comment: { from: ['article_comment_list', 'project_comment_lists'], has: 'content id member_id' },
  test: { from: ['appraisal_list', 'appraisal_info', 'getAppraisalList'], has: 'id price title' },
  grade: {
    from: ['getVipPowerListV1', 'getVipGradeV1', 'getVipTypeDataV1'],
    has: 'grade_id grade_title id pay_price total_price',
  },
}

/** Around the records. */
const ENVELOPE = 'code count data error_code ErrorCode info list lists msg response_data status'.split(' ')

const kindAt = (path: string) =>
  Object.values(KINDS).find(({ from }) => from.some(end => path.toLowerCase().endsWith(`/${end.toLowerCase()}`)))

export const givesRecords = (path: string) => !!kindAt(path)

/** Leaves in an answer only what makes its records what they are. */
export async function sparse(path: string, answer: Response) {
  const kind = kindAt(path)
  if (!kind) return answer
  const kept = [...ENVELOPE, ...kind.has.split(' ')]
  const isKept = (holder: unknown, name: string) => !name || Array.isArray(holder) || kept.includes(name)
  const cut = JSON.parse(await answer.text(), function (name, value: unknown) {
    return isKept(this, name) ? value : undefined
  }) as unknown
  return Response.json(cut, { status: answer.status })
}
