/**
 * The fields that make each kind of record what it is. A server may leave out all others, and no screen may then show a word such
 * as "undefined". These are the kinds that most screens read, with the ends of the paths that give them.
 */
const KINDS: { from: string[]; has: string }[] = [
  { from: ['user_info'], has: 'id mobile' },
  { from: ['getMemberIdentity', 'getIdentity', 'facultyList'], has: 'id member_id menu menu_id' },
  {
    from: ['myAllOrder', 'my_order_list', 'mySaleAllOrder', 'sale_detail_list'],
    has: 'id member_id order_status sn state to_member_id type',
  },
  { from: ['get_subscribe_list', 'getDiscountZoneSubscribe', 'getOther'], has: 'id is_type member member_id' },
  { from: ['subscribe_info', 'package_info'], has: 'id member_id' },
  { from: ['getClassProject', 'project_lists', 'getHotProject', 'getDiscountZoneProject'], has: 'id project_type' },
  { from: ['project_info'], has: 'groups id member member_id project_type' },
  {
    from: ['get_course_list', 'my_course_list', 'getClassInfoV1', 'BelvProjectOrderList'],
    has: 'id order_id order_status pid status',
  },
  {
    from: ['getLiveList', 'myLiveList', 'getMemberLiveStatus', 'liveDetail', 'live_info'],
    has: 'groupid id is_live live_info log_id member_id roomnumber type',
  },
  { from: ['my_coupons_list', 'my_use_coupons_list', 'coupons_sell_list'], has: 'bukeyong id keyong status tiyan type' },
  { from: ['getMyWalletList', 'getMyWalletInfo'], has: 'id type' },
  { from: ['notice_log', 'notice_list', 'notice_info', 'getSubscribeNotice'], has: 'id type' },
  { from: ['article_list_new_new', 'article_info', 'getNewsList', 'my_dynamic'], has: 'article_id id json member_id type' },
  { from: ['caseInfoV1', 'getCaseListDataV1'], has: 'case_id id member_id' },
  { from: ['store_list', 'store_info', 'getMyStore', 'getStore'], has: 'id store_type' },
  { from: ['store_order', 'store_order_sub', 'store_account'], has: 'id order_status sn store_amount_list' },
  { from: ['getDemandList'], has: 'id member_id sn status' },
  { from: ['article_comment_list', 'project_comment_lists'], has: 'id member_id' },
  { from: ['appraisal_list', 'appraisal_info', 'getAppraisalList'], has: 'buy_type id is_charge' },
  { from: ['getVipPowerListV1', 'getVipGradeV1', 'getVipTypeDataV1'], has: 'grade_id id' },
]

/** The fields of an answer that wrap its records. */
const ENVELOPE = 'code count data error_code ErrorCode info list lists msg response_data status'.split(' ')

const AMOUNT = /price|amount|money/i
/** Ids, codes, flags and times as numbers are no texts. */
const isTextOrAmount = (name: string, value: unknown) =>
  typeof value === 'string' ? !/^[\w-]*$/.test(value) || AMOUNT.test(name) : typeof value === 'number' && AMOUNT.test(name)

/** An answer without texts and amounts, in which the kinds of records above have only the fields that are listed there. */
export async function sparse(path: string, answer: Response) {
  if (!answer.headers.get('content-type')?.includes('json')) return answer
  const kind = KINDS.find(({ from }) => from.some(end => path.toLowerCase().endsWith(`/${end.toLowerCase()}`)))
  const has = kind?.has.split(' ')
  const isKept = (name: string, value: unknown) =>
    ENVELOPE.includes(name) || ((has?.includes(name) ?? true) && !isTextOrAmount(name, value))
  const cut = JSON.parse(await answer.text(), function (name, value: unknown) {
    return !name || Array.isArray(this) || isKept(name, value) ? value : undefined
  }) as unknown
  return Response.json(cut, { status: answer.status })
}
