/** Stands over every shared link to the camps. */
export const INVITATION = '21天疗愈成长营，打破卡点，重获内心自由。'

/** A text's paragraphs. */
export const linesOf = (text?: string) =>
  String(text ?? '')
    .split(/\r?\n/)
    .filter(line => line.trim())
