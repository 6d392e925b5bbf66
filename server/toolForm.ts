import { html } from 'hono/html'
import { app } from './frame'
import { toolHead } from './toolHead'

/** A page on which a developer sets off what only a server can. `act` gets what was typed, and says what came of it. */
export function toolForm<Name extends string>(
  path: `/local/${string}`,
  title: string,
  fields: Record<Name, [label: string, example: string]>,
  act: (sent: Record<Name, string>) => string,
) {
  const names = Object.keys(fields) as Name[]

  app.on(['GET', 'POST'], path, async context => {
    const form = new URLSearchParams(await context.req.text())
    const sent = Object.fromEntries(names.map(name => [name, form.get(name) ?? ''])) as Record<Name, string>
    const inputs = names.map(name => {
      const [label, example] = fields[name]
      return html`<label>${label}<input name="${name}" value="${form.get(name) ?? example}" /></label>`
    })
    return context.html(
      html`<!doctype html>
        ${toolHead(title)}
        <style>
          form,
          label {
            display: grid;
            gap: 4px;
          }
          form {
            gap: 16px;
            max-width: 480px;
            margin: 32px auto;
            font: 14px/1.7 system-ui;
          }
          input,
          button {
            padding: 8px;
            font: inherit;
          }
        </style>
        <form method="post">
          <h1>${title}</h1>
          ${inputs}
          <button>Send</button>
          <output>${context.req.method === 'POST' ? act(sent) : ''}</output>
        </form>`,
    )
  })
}
