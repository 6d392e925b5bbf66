import { computed, reactive, ref, watch } from 'vue'
import type { UserInfo } from '@/core/member'
import { refreshMember } from '@/core/memberRecord'
import { updateMyProfile } from '@/core/messaging'
import { useSaving } from '@/core/saving'
import { currentMember } from '@/core/session'
import { throttle } from '@/core/taps'
import { uploadPicture } from '@/features/kit/media/uploadPicture'
import { permittedOnAndroid } from '@/features/kit/permissions/permitted'
import { placeNames } from '@/features/kit/regions/places'
import type { RegionChoice } from '@/features/kit/regions/regionWheels'
import { type ProfileForm, updateProfile } from './api'
import { usePage } from '@/platform/pages'

const AVATAR = { width: 600, height: 600 }

const formOf = (record: Partial<UserInfo> = {}): ProfileForm => ({
  head_img: record.head_img ?? '',
  nickname: record.nickname ?? '',
  name: record.name ?? '',
  mobile: record.mobile ?? '',
  sign: record.sign ?? '',
  sex: String(Number(record.sex) || ''),
  birthday: record.birthday ?? '',
  height: record.height ?? '',
  province_id: record.province_id || '',
  city_id: record.city_id || '',
  area_id: record.area_id || '',
})

export function useProfileForm() {
  const page = usePage()
  const member = computed(currentMember)
  const form = reactive(formOf(member.value))
  page.onShow(() => refreshMember())

  // The record is read again whenever the page shows, also after a look into another app: changed fields keep their values.
  watch(member, (record, before) => {
    const filled = formOf(before)
    const untouched = Object.entries(formOf(record)).filter(
      ([name]) => form[name as keyof ProfileForm] === filled[name as keyof ProfileForm],
    )
    Object.assign(form, Object.fromEntries(untouched))
  })

  const chosenCity = ref<string[]>()
  const city = computed(() => {
    return (chosenCity.value ?? placeNames(member.value ?? {})).join(' ').trim()
  })

  function chooseCity({ label, selectCity: [province_id, city_id, area_id] }: RegionChoice) {
    if (!label) return
    chosenCity.value = label.split('-')
    Object.assign(form, { province_id, city_id, area_id })
  }

  async function chooseAvatar() {
    if (!(await permittedOnAndroid(['CAMERA', 'WRITE_EXTERNAL_STORAGE']))) return
    form.head_img = (await uploadPicture(AVATAR)) ?? form.head_img
  }

  const { save } = useSaving((sent: ProfileForm) => updateProfile(sent), {
    failed: '修改失败：',
    accepted: (_, { nickname, head_img, sign, sex }) => updateMyProfile({ nickname, head_img, sign, sex: Number(sex) }),
    done: '修改成功',
    mask: true,
  })

  return { member, form, city, chooseCity, chooseAvatar, save: throttle(() => save({ ...form })) }
}
