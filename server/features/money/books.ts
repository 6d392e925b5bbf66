/** The book mall: what the app asks of its server, and a small shop that plays the partner's. */
import { html } from 'hono/html'
import { formatPrice, inCny, toFen } from '@/core/money'
import * as api from '@/features/money/books/api'
import { infosOf } from '@/features/money/books/infos'
import { randomId } from '@/platform/basics'
import { readJson } from '@/platform/routes'
import { app, forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { cover, pdf } from '@server/samples/addresses'
import { memberById } from '@server/world/account/members'
import { type Book, bookById, BOOKS, booksBoughtBy, bookSale } from '@server/world/money/books'
import { createOrder } from '@server/world/orders/orders'
import { state } from '@server/world/state'

const SHOP = '/local/books'
/** Who is signed in at the shop. */
const visits = state(() => new Map<string, number>())

forMembers(api.partnerLogin, (_, member) => {
  const visit = randomId()
  visits().set(visit, member.id)
  return { status: 200, data: { url: `${SHOP}?visit=${visit}` } }
})

forMembers(api.bookOrder, ({ pay_data }, member) => {
  const { book, money } = readJson<{ book?: number; money?: string }>(pay_data) ?? {}
  const wanted = bookById(book)
  if (!wanted) return refuse('图书不存在')
  const { id, title, fen } = wanted
  if (toFen(money) !== fen) return refuse('金额与商城的价格不符，请重新下单')
  const { sn } = createOrder(bookSale, member, { title: `图书《${title}》`, fen, detail: { book: id } })
  return { response_data: { sn } }
})

/** What the shop posts when one of its books is to be paid. */
const paymentData = ({ id, fen }: Book) => JSON.stringify({ pay_data: JSON.stringify({ book: id, money: formatPrice(fen) }) })

examples({
  '/website/pay-new/pay-new': { query: { type: 9, infos: infosOf(paymentData(BOOKS[0]!)) } },
  '/website/library/webView': { query: { url: pdf(1) } },
})

app.get(SHOP, context => {
  const reader = memberById(visits().get(context.req.query('visit') ?? ''))
  const owned = booksBoughtBy(reader).map(bought => bought.book)
  const rows = BOOKS.map(
    book =>
      html`<li>
        <img src="${cover(60 + book.id)}" alt="" />
        <div>
          <h2>${book.title}</h2>
          <p>${book.author}${owned.includes(book) ? ' · 已购买' : ''}</p>
          <p>${book.about}</p>
          <b>${inCny(book.fen)}</b>
          <button data-payment="${paymentData(book)}" aria-label="购买《${book.title}》">购买</button>
        </div>
      </li>`,
  )
  return context.html(
    html`<!doctype html>
      <html lang="zh">
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width" />
        <title>图书商城</title>
        <style>
          body {
            margin: 0;
            padding: 16px;
            background: #faf7f2;
            color: #333;
            font: 14px/1.6 system-ui;
          }
          h1 {
            margin: 4px 0 2px;
            font-size: 20px;
          }
          ul {
            margin: 16px 0 0;
            padding: 0;
            list-style: none;
          }
          li {
            display: flex;
            gap: 14px;
            margin-bottom: 12px;
            padding: 14px;
            border-radius: 12px;
            background: #fff;
          }
          li div {
            position: relative;
            flex: 1;
          }
          img {
            width: 84px;
            height: 116px;
            border-radius: 6px;
            object-fit: cover;
          }
          h2,
          p {
            margin: 0;
          }
          h2 {
            font-size: 16px;
          }
          p {
            color: #6e6e6e;
            font-size: 12px;
          }
          b {
            position: absolute;
            bottom: 4px;
            color: #2f6b4f;
            font-size: 17px;
          }
          button {
            position: absolute;
            right: 0;
            bottom: 0;
            padding: 8px 18px;
            border: 0;
            border-radius: 99px;
            background: #2f6b4f;
            color: #fff;
            font: inherit;
          }
        </style>
        ${
          reader
            ? html`<h1>安静读书</h1>
                <p>${reader.nickname}，今天想读点什么？</p>
                <ul>
                  ${rows}
                </ul>
                <script>
                  document.addEventListener('click', ({ target }) => {
                    const data = target.dataset.payment
                    if (data) parent.postMessage({ type: 'openH5Page2', data }, '*')
                  })
                </script>`
            : html`<h1>登录已失效</h1>
                <p>请返回应用，重新进入图书商城。</p>`
        }
      </html>`,
  )
})
