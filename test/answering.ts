import type { App } from './app'

/** Takes the option with this letter on each question, at the pace that the sheet allows. */
export async function answerWith(app: App, letters: string) {
  for (const letter of letters) {
    await app.wait(1100)
    await app.tap(letter)
  }
}
