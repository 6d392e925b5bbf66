import { main, type Numeric, rest } from '@/core/endpoints'

export interface MemberTag {
  id: Numeric
  tag_name: string
}
export const memberTags = main<{ page: number; num: number }, { response_data: { lists: MemberTag[] } }>(
  '/Member/member_tag_lists',
)

/** What the applicant tells about themselves; pictures are addresses. */
export interface Particulars {
  head_img: string
  name: string
  /** "1" male, "2" female */
  sex: string
  birthday: string
  id_card_front: string
  id_card_obverse: string
  holding_idcard_pic: string
  t_content: string
}

export interface EarlierApplication extends Partial<Omit<Particulars, 'sex'>> {
  sex?: Numeric
  /** The certificates, joined by ",". */
  paperwork_thumb?: string
  tag_arr?: MemberTag[]
}
export const earlierApplication = rest<
  { verif_type: Numeric },
  { response_data: { info?: EarlierApplication; refuse_list?: { refuse_description?: string }[] } }
>('/user/user/get_verif_info')

/** What only the certification centre asks; its `verif_type` has codes of its own. */
interface CentreFields {
  id_card_num: string
  /** The kind's certificate; empty where it needs none. */
  certificate: string
  /** The post held. */
  inauguration: string
  province_id: Numeric
  city_id: Numeric
  area_id: Numeric
  phonecode: string
  /** Both go back unchanged from an earlier application. */
  senior_certificate: string
  number: string
}

export interface Application extends Omit<Particulars, 'head_img'>, Partial<CentreFields> {
  verif_type: Numeric
  head_img?: string
  v_mobile: string
  /** The code from the SMS. */
  code: string
  holding_idcard_pic2?: string
  paperwork_thumb: string
  tag_ids: string
}
export const applyForCertification = rest<Application, { response_data: unknown; status: Numeric }>('/user/user/member_verif', {
  once: 'untilHeard',
})
