import { main, type Numeric } from '@/core/endpoints'

/** A test that was taken or bought, or the order of a card reading. */
export interface MyEvaluationEntry {
  /** The submission. */
  id?: Numeric
  /** The test, or the `ReadingKind`. */
  appraisal_id: Numeric
  title?: string
  thumb?: string
  class_id?: Numeric
  class_name?: string
  created_time?: string
  /** 2: it costs money. */
  is_charge?: Numeric
  /** 1: bought. */
  is_pay?: Numeric
  /** 1: the full report is unlocked. */
  is_active?: Numeric
  share_txt?: string
  /** "0" for a test. */
  order_id: Numeric
  group_id?: Numeric
  /** Of a test that is bought and not yet answered. */
  sn?: string
  /** Shown as it is sent. */
  price?: Numeric
  /** Above 0: the reading may be finished. */
  is_affirm?: Numeric
  /** Above 0: it may be cancelled. */
  is_cancel?: Numeric
}

/** `text` is said before a reading is cancelled. */
const list = main<{ page: number; num: number }, { text: string; response_data: { count: Numeric; list: MyEvaluationEntry[] } }>

export const finishedTests = list('/Evaluation/my_analysis')
export const unfinishedTests = list('/Evaluation/undoneAppraisal')
