import { main, type Numeric, type PageFields } from '@/core/endpoints'

export const NEW_FORM = '1'

/** How far the viewer is with a material of the old form: can share it, has it, or must buy what it comes with, at `url`. */
export const Download = { shared: 0, held: 1, bought: 2 } as const

export interface MaterialItem {
  id: Numeric
  title?: string
  details?: string
  images?: string
  /** 1: claimed or bought on its page. Anything else: the old form, which goes from member to member. */
  is_new?: Numeric
  can_buy?: Numeric
  /** 1: it costs nothing once its tasks are done. */
  need_task?: Numeric
  /** In CNY, shown as it comes. */
  price?: Numeric
  /** A value of `Download`. */
  download?: Numeric
  url?: string
  /** 1: the viewer may issue it to others. */
  xiafa?: Numeric
  /** 0: of the new form, and not the viewer's yet. */
  xiazai?: Numeric
}

export interface MyMaterialItem extends Pick<MaterialItem, 'is_new' | 'images' | 'title' | 'details'> {
  information_id: Numeric
}

export const ProofState = { waiting: 0, passed: 1, rejected: 2 } as const

/** A proof that a member has sent in. */
export interface SubmissionRecord {
  id: Numeric
  images?: string
  /** Who sent it. */
  nickname?: string
  /** The material's. */
  title?: string
  addtime?: string
  /** A `ProofState`. */
  status?: Numeric
}

export const SIGN_IN_TASK = 2

export interface MaterialTask {
  /** 2 daily sign-ins, else shares */
  type?: Numeric
  name?: string
  current?: Numeric
  required?: Numeric
}

/** Without an address it isn't the viewer's yet. */
export interface MaterialFile {
  file_name?: string
  file_url?: string
  url?: string
}

export interface MaterialDetail {
  title?: string
  details?: string
  images_2?: string
  info?: { title?: string; content?: string }[]
  /** 1: it is the viewer's, and `inurls` is the whole package. */
  xiazai?: Numeric
  inurls?: string

  threshold_start_time?: string
  threshold_end_time?: string
  tasks?: MaterialTask[]
  file_manage?: Partial<Record<'audio' | 'file' | 'video', MaterialFile[]>>
  can_buy?: Numeric
  /** In CNY, as in its row. */
  price?: Numeric
  /** 4: it can't be claimed. */
  threshold_types?: Numeric
  is_claimable?: Numeric
  /** Goes back with the claim. */
  claimable_type?: Numeric

  /** Of the old form: what one does for it, and the code of whoever shared it. */
  activity?: string
  xcx_qrcode?: string
  /** The course that it comes with. */
  url?: string
  /** Only for a proof that the viewer reviews: its id, who sent it, its `ProofState`, and the pictures. */
  bdid?: Numeric
  nickname?: string
  status?: Numeric
  atlas?: string
}

export const materials = main<PageFields & { type: 2 }, { data: MaterialItem[]; count: Numeric }>(
  '/Information/getInformationList',
)
export const myMaterials = main<PageFields, { data: MyMaterialItem[]; count: Numeric }>('/Information/informationMy')

/** Refused with `NO_QR_CODE` while the member has none, since the invitation shows it. */
export const mayShareMaterial = main<{ id: Numeric; status: 0 }>('/Information/getInformationSet')
export const issueMaterial = main<{ id: Numeric; mobile: string }>('/Information/bindingBtoB', { once: 'untilHeard' })

interface Seen {
  id: Numeric
  bdid?: Numeric
  /** Who shared it. */
  member_id?: Numeric
}
export const materialDetail = main<Seen, { info: MaterialDetail }>('/Information/getInformationInfo')
/** A proof, for whoever reviews it. */
export const proofToReview = main<Seen, { data: MaterialDetail }>('/Information/informationInfoA')
/** The material for which a proof was sent in, for its sender. */
export const provenMaterial = main<Seen, { info: MaterialDetail }>('/Information/informationInfoB')

export const claimMaterial = main<{ id: Numeric; type: Numeric }>('/Information/informationClaim', { once: 'untilHeard' })
export const orderMaterial = main<{ id: Numeric; from_id: Numeric }, { data: { sn: string; price: Numeric } }>(
  '/Information/orderCreate',
)
export const PAY_MATERIAL = '/Information/orderPay'

export const submissions = main<PageFields & { status: 0 }, { data: SubmissionRecord[]; count: Numeric }>(
  '/Information/informationListB',
)
/** `uid`: who shared it, and reviews the proof. `atlas`: the addresses of the screenshots. */
export const submitProof = main<{ id: Numeric; uid: Numeric; atlas: string[] }>('/Information/bindingBtoA', {
  once: 'untilHeard',
})
/** `status`: 1 pass, 2 reject */
export const reviewProof = main<{ id: Numeric; status: 1 | 2 }>('/Information/informationShenhe', { once: 'untilHeard' })
