/** What waits for the platform's word. No screen of the app decides it, so one page of the local server does. */
import { html } from 'hono/html'
import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'
import { app, catchUp } from './frame'
import { toolHead } from './toolHead'
import { memberById } from './world/account/members'
import { tellMember } from './world/chat/notices'

interface ReviewKind<Row extends { id: Numeric }> {
  /** As its member reads it: "您的…已通过审核". */
  title: string
  /** The news for who has passed, where those words don't fit. */
  passed?: string | ((row: Row) => string)
  /** The same for who is turned down; the reason follows. */
  rejected?: string | ((row: Row) => string)
  /** Where a tap on the news leads. */
  page?: string | ((row: Row) => string)
  waiting(): Row[]
  /** The id of whoever has applied. */
  member(row: Row): number
  /** What the reviewer goes by; a list holds the addresses of pictures. */
  facts(row: Row): Record<string, string | number | string[]>
  pass(row: Row): void
  reject(row: Row, reason: string): void
}

const kinds = new Map<string, ReviewKind<{ id: Numeric }>>()

/** Puts a kind of review on /local/review; call it when your file loads. */
export const reviewed = <Row extends { id: Numeric }>(kind: string, how: ReviewKind<Row>) =>
  void kinds.set(kind, how as unknown as ReviewKind<{ id: Numeric }>)

/** Passes, or with a reason rejects; false when it doesn't wait any more. The member hears of it, and their open page reads anew. */
export function decide(kind: string, id: Numeric, reason = '') {
  catchUp()
  const how = kinds.get(kind)
  const row = how?.waiting().find(one => same(one.id, id))
  if (!how || !row) return false
  const member = how.member(row)
  if (reason) how.reject(row, reason)
  else how.pass(row)
  const ofRow = (text?: string | ((one: { id: Numeric }) => string)) => (typeof text === 'function' ? text(row) : text)
  const text = reason
    ? `${ofRow(how.rejected) ?? `您的${how.title}未通过审核`}：${reason}`
    : (ofRow(how.passed) ?? `您的${how.title}已通过审核。`)
  tellMember(member, { title: '审核结果', text }, ofRow(how.page))
  return true
}

function actOn(form: URLSearchParams) {
  const [kind, id, reason] = ['kind', 'id', 'reason'].map(name => form.get(name)?.trim() ?? '') as [string, string, string]
  const rejects = form.get('verdict') === 'reject'
  if (rejects && !reason) return 'A rejection needs a reason.'
  if (!decide(kind, id, rejects ? reason : '')) return 'It no longer waits.'
  return rejects ? 'Rejected.' : 'Passed.'
}

/** These addresses come from members, so anything but a web address is shown as plain text. */
const picture = (address: string) =>
  /^(https?:\/)?\//i.test(address) ? html`<a href="${address}"><img src="${address}" alt="" /></a>` : html`<p>${address}</p>`

const fact = ([name, value]: [string, string | number | string[]]) =>
  html`<dt>${name}</dt>
    <dd>${Array.isArray(value) ? value.map(picture) : value}</dd>`

function section([kind, how]: [string, ReviewKind<{ id: Numeric }>]) {
  const cases = how.waiting().map(
    row =>
      html`<form method="post" id="${kind}-${row.id}">
        <dl>
          ${fact(['申请人', `${memberById(how.member(row))?.nickname ?? ''} (${how.member(row)})`])}
          ${Object.entries(how.facts(row)).map(fact)}
        </dl>
        <input type="hidden" name="kind" value="${kind}" />
        <input type="hidden" name="id" value="${row.id}" />
        <button name="verdict" value="pass" formnovalidate>Pass</button>
        <input name="reason" placeholder="Reason for a rejection" required />
        <button name="verdict" value="reject">Reject</button>
      </form>`,
  )
  return html`<h2>${how.title} (${cases.length})</h2>
    ${cases}`
}

app.on(['GET', 'POST'], '/local/review', async context => {
  catchUp()
  const outcome = context.req.method === 'POST' ? actOn(new URLSearchParams(await context.req.text())) : ''
  return context.html(
    html`<!doctype html>
      ${toolHead('Quarnivox reviews')}
      <style>
        body {
          max-width: 720px;
          margin: 32px auto;
          padding: 0 16px;
          font: 14px/1.7 system-ui;
        }
        form {
          margin: 16px 0;
          padding: 16px;
          border: 1px solid #ddd;
          border-radius: 8px;
        }
        dl {
          display: grid;
          grid-template-columns: max-content 1fr;
          gap: 2px 16px;
          margin: 0 0 12px;
        }
        dt {
          color: #666;
        }
        dd {
          margin: 0;
        }
        img {
          height: 72px;
          margin: 4px 8px 4px 0;
        }
        input,
        button {
          padding: 6px 10px;
          font: inherit;
        }
      </style>
      <h1>What waits for the platform</h1>
      <p><output>${outcome}</output></p>
      ${[...kinds].map(section)}`,
  )
})
