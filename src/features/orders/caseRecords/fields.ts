import type { CaseField } from './api'

export const MOST_LETTERS = 500

export interface FieldWords {
  /** The `type` of the editor's route. */
  number: number
  name: CaseField
  title: string
  /** In place of a missing text. */
  hint: string
  /** Where the editor's words differ. */
  editorTitle?: string
  placeholder?: string
}

export const CASE_FIELDS: FieldWords[] = [
  { number: 2, name: 'info', title: '基本信息', hint: '请记录来访者的基本资料', placeholder: '请输入基本信息' },
  { number: 3, name: 'evaluation', title: '心理测量', hint: '请记录咨询过程中的所做的心理测量' },
  {
    number: 4,
    name: 'expression',
    title: '现实表现(主诉问题)',
    hint: '请记录咨询过程中现实表现(主诉问题)',
    editorTitle: '现实表现',
  },
  { number: 5, name: 'goal', title: '求助目标', hint: '请记录求助目标' },
  { number: 6, name: 'summary', title: '反思与总结', hint: '请记录反思与总结' },
]
