import { state } from '../state'

/** By member: the id of the answer to each question. */
export const questionnaireAnswers = state(() => new Map<number, number[]>())

/** Members who don't want to be offered the questionnaire again. */
export const questionnaireDeclined = state(() => new Set<number>())
