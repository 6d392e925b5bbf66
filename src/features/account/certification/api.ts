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

export interface Application extends Particulars {
  verif_type: Numeric
  v_mobile: string
  /** From the SMS. */
  code: string
  holding_idcard_pic2: string
  paperwork_thumb: string
  tag_ids: string
}

/** For a kind of the certification centre, whose `verif_type` has codes of its own. */
export interface CounsellorApplication extends Omit<Application, 'head_img' | 'holding_idcard_pic2'> {
  id_card_num: string
  /** The kind's certificate; empty where it needs none. */
  certificate: string
  /** The post held. */
  inauguration: string
  province_id: Numeric
  city_id: Numeric
  area_id: Numeric
  phonecode: string
  /** Of an earlier application, as they came. */
  head_img?: string
  senior_certificate?: string
  number?: string
}

export const applyForCertification = rest<Application | CounsellorApplication, { response_data: unknown; status: Numeric }>(
  '/user/user/member_verif',
)
