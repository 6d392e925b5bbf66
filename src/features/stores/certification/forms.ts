import type { Check } from '@/core/checks'
import { StoreType } from '@/features/stores/directory/api'

export interface StoreForm {
  name: string
  region: Partial<Record<'province_id' | 'city_id' | 'area_id', number | string>>
  address: string
  start_time: string
  end_time: string
  franchise_code: string
  room_number: string
  phone: string
  mobile: string
  code: string
  license: string
  pictures: string[]
  tags: string[]
  t_content: string
  agreed: boolean
}

export interface StoreFormKind {
  type: number
  /** The word for the store in the labels of the fields. */
  subject: string
  nameLength?: number
  addressLength?: number
  /** Has an address, hours, a licence, pictures and tags. */
  premises?: {
    /** In the place of a time that isn't chosen. */
    noTime: (which: '开始' | '结束') => string
    /** Exactly so many pictures; otherwise any number. */
    pictures?: number
    tagsRequired?: boolean
    /** Runs under a franchise. */
    franchised?: boolean
  }
  introduction: { label: string; placeholder: string; maxlength?: number }
  submit: string
  /** Stands before the server's words for a refusal. */
  failed?: string
  checks: (form: StoreForm) => Check[]
}

const isWhole = ({ province_id, city_id, area_id }: StoreForm['region']) => [province_id, city_id, area_id].every(Number)

export const HYPNOSIS_CENTRE: StoreFormKind = {
  type: StoreType.hypnosisCentre,
  subject: '门店',
  nameLength: 20,
  addressLength: 30,
  premises: { noTime: which => `请选择${which}营业时间`, pictures: 3, franchised: true },
  introduction: { label: '门店介绍', placeholder: '点击进行编辑' },
  submit: '提交',
  checks: form => [
    [form.name, '店铺名称不能为空'],
    [isWhole(form.region), '请选择省市区'],
    [form.address, '请输入具体位置'],
    [form.phone, '请输入门店服务电话'],
    [form.start_time, '请输入开始的营业时间'],
    [form.end_time, '请输入结束的营业时间'],
    [form.franchise_code, '请输入正确的加盟码'],
    [form.room_number, '咨询室的数量不能为空'],
    [form.mobile, '手机号不能为空'],
    [form.code, '验证码不能为空'],
    [form.license, '请上传营业执照'],
    [form.pictures.length === 3, '请上传完整的门店照片'],
    [form.t_content, '认证留言不能为空'],
    [form.agreed, '请勾选已阅按钮'],
  ],
}

export const OFFLINE_STORE: StoreFormKind = {
  type: StoreType.offline,
  subject: '门店',
  premises: { noTime: () => '未选择', tagsRequired: true },
  introduction: { label: '门店介绍', placeholder: '请输入门店介绍', maxlength: 300 },
  submit: '提交认证',
  failed: '认证失败：',
  checks: form => [
    [form.agreed, '请先同意协议'],
    [form.name, '门店名称不能为空'],
    [isWhole(form.region), '请选择省市区'],
    [form.address, '请输入具体位置'],
    [form.start_time, '请选择开始营业时间'],
    [form.end_time, '请选择结束营业时间'],
    [form.phone, '请输入门店服务电话'],
    [form.mobile, '手机号不能为空'],
    [form.code, '验证码不能为空'],
    [form.tags.some(tag => tag.trim()), '请添加服务标签'],
    [form.license, '营业执照未上传'],
    [form.pictures.length, '请上传门店相关照片'],
    [form.t_content, '请填写简介'],
  ],
}

export const LISTENING_GROUP: StoreFormKind = {
  type: StoreType.listeningGroup,
  subject: '倾听小组',
  introduction: { label: '倾听小组简介', placeholder: '请输入倾听小组简介...', maxlength: 2000 },
  submit: '提交认证',
  failed: '认证失败：',
  checks: form => [
    [form.agreed, '请先同意协议'],
    [form.name, '倾听小组名称不能为空'],
    [form.code, '验证码不能为空'],
    [form.pictures.length, '请上传倾听小组头像'],
    [form.t_content, '请填写倾听小组简介'],
  ],
}
