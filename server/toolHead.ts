import { html } from 'hono/html'

/** The head of a page of the local server's own, beside the app. */
export const toolHead = (title: string) =>
  html`<meta charset="utf-8" />
    <meta name="viewport" content="width=device-width" />
    <link rel="icon" href="/static/logo.svg" />
    <title>${title}</title>`
