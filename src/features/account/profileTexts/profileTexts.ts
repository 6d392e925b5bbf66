import { reactive, ref, shallowRef } from 'vue'
import { listOf } from '@/core/answers'
import type { Check } from '@/core/checks'
import { useLoading } from '@/core/loading'
import { useSaving } from '@/core/saving'
import { same } from '@/platform/basics'
import { usePage } from '@/platform/pages'
import { readJson } from '@/platform/routes'
import { type CounsellorProfileText, type IntroductionParts, profileTexts, saveProfileTexts, saveWelcome } from './api'

const SAVED = { done: '修改成功', ms: 800 }

/** In the order in which the introduction as one text holds them. */
const PARTS = ['bio', 'expertise', 'honors', 'education_training'] as const

/** Older texts were never kept apart: each of their first lines is one part. */
function partsOf({ t_content = '', t_content_json }: CounsellorProfileText): Required<IntroductionParts> {
  const kept = typeof t_content_json === 'string' ? readJson<IntroductionParts>(t_content_json) : t_content_json
  const lines = t_content.split('\n')
  const [bio, expertise, honors, education_training] = PARTS.map((part, index) => (kept ? kept[part] : lines[index]) ?? '')
  return { bio: bio!, honors: honors!, expertise: expertise!, education_training: education_training! }
}

/** `fill` takes the record as soon as it has come. */
function useTexts(fill: (texts: CounsellorProfileText) => void) {
  const loading = useLoading(profileTexts, answer => {
    const texts = answer.response_data
    if (texts) fill(texts)
    return texts
  })
  usePage().onLoad(loading.again)
  return loading
}

export function useProfileTexts() {
  const form = reactive({ bio: '', expertise: '', honors: '', education_training: '', course: '' })
  const groups = ref<{ id: string; title: string; chosen: boolean }[]>([])
  const welcome = shallowRef('')

  const loading = useTexts(texts => {
    Object.assign(form, partsOf(texts), { course: texts.course ?? '' })
    groups.value = listOf(texts.goodgroupList).map(group => ({
      id: String(group.id),
      title: group.title,
      chosen: same(group.true, 1),
    }))
    welcome.value = texts.hyyu ?? ''
  })

  const chosen = () => groups.value.filter(group => group.chosen)
  const checks = (): Check[] => [
    [form.bio.trim(), '请填写自我介绍'],
    [form.expertise.trim(), '请填写擅长领域'],
    [chosen().length, '请选择擅长群体'],
    [form.honors.trim(), '请填写荣誉证书'],
    [form.education_training.trim(), '请填写请教育及培训经历'],
  ]

  function send() {
    const { course, bio, honors, expertise, education_training } = form
    return saveProfileTexts({
      t_content: PARTS.map(part => form[part]).join('\n'),
      t_content_json: JSON.stringify({ bio, honors, expertise, education_training }),
      course,
      goodgroup: chosen()
        .map(group => group.id)
        .join(),
      hyyu: welcome.value,
    })
  }
  const { save } = useSaving(send, { checks, ...SAVED })
  return { loading, form, groups, save }
}

export function useWelcome() {
  const welcome = ref('')
  const loading = useTexts(texts => (welcome.value = texts.hyyu ?? ''))
  const { save } = useSaving(() => saveWelcome({ hyyu: welcome.value }), SAVED)
  return { loading, welcome, save }
}
