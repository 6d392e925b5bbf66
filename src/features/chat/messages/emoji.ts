import { type Component, shallowRef } from 'vue'

/** An emoji with its modifiers and joiners, so that one which the table lacks isn't torn apart. */
const EMOJI = /(\p{Extended_Pictographic}(?:\uFE0F|\p{Emoji_Modifier}|\u200D\p{Extended_Pictographic})*)/u

const table = shallowRef<Partial<Record<string, Component>>>()
let loading: Promise<unknown> | undefined

/** Reactive. Empty until the pictures have come, and if they don't: the phone's own emoji stand in for them. */
export function emojiPictures() {
  loading ??= import('./emojiTable').then(
    ({ emojiTable }) => (table.value = emojiTable),
    () => (loading = undefined),
  )
  return table.value ?? {}
}

/** Runs of plain text, and emoji with their pictures. */
export const segmentsOf = (words: string) =>
  words
    .split(EMOJI)
    .map((text, index) => ({ text, picture: index % 2 ? emojiPictures()[text] : undefined }))
    .filter(({ text }) => text)
