/** An archive is stored as its form, so the questions and options travel with the answers. */
import { readJson } from '@/platform/routes'

export interface ArchiveQuestion {
  question: string
  /** The answer is the one that is `checked`. */
  options: { label: string; value: string; checked: boolean }[]
  /** Carried along, never read. */
  value?: string
}

export interface ArchiveForm {
  basicInfo: { title: string } & Record<'age' | 'gender' | 'constellation', ArchiveQuestion>
}

export const questionsOf = ({ basicInfo: { age, gender, constellation } }: ArchiveForm) => [age, gender, constellation]

const AGES = ['15岁以下', '15-25岁', '25-35岁', '35-45岁', '45-55岁', '55-65岁', '65岁以上']
const SIGNS = ['白羊', '金牛', '双子', '巨蟹', '狮子', '处女', '天平', '天蝎', '射手', '摩羯', '水瓶', '双鱼'].map(
  name => `${name}座`,
)

export function newArchive(ticked = ['25-35岁', '女', '狮子座']): ArchiveForm {
  const optionsOf = (labels: string[]) => labels.map(label => ({ label, value: label, checked: ticked.includes(label) }))
  return {
    basicInfo: {
      title: '我的基础信息',
      age: { question: '1、我的年龄是', options: optionsOf(AGES), value: '25-35岁' },
      gender: { question: '2、我的性别是', options: optionsOf(['男', '女']), value: '不愿透露' },
      constellation: { question: '3、您的星座?', options: optionsOf(SIGNS) },
    },
  }
}

/** `undefined` for a text that holds no whole form. */
export function readArchive(content?: string) {
  const form = readJson<ArchiveForm>(content)
  const isWhole = (one?: ArchiveQuestion) => Array.isArray(one?.options) && one.options.every(option => option?.label)
  return form?.basicInfo && questionsOf(form).every(isWhole) ? form : undefined
}
