import { main, type Numeric } from '@/core/endpoints'

/** Only its `code` counts: any but 0 and -1 says that the member has ordered a consultation before. */
export const hasOrdered = main('/User/getSubscribeOrder')

/** With a `pid` above 0 an entry is a sub-class. The first is the one that the list of all counsellors opens on. */
export const navigationClasses = main<
  { is_nav: 1 },
  { response_data: { lists: { id: Numeric; pid: Numeric; title: string; type?: Numeric }[] } }
>('/subscribe/subscribeClassMemberList')
