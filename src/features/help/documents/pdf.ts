import { shallowRef } from 'vue'
import { quietly } from '@/core/answers'
import type { LocalFile } from '@/platform/basics'
import { http } from '@/platform/http'
import { usePage } from '@/platform/pages'

type Fetched =
  | { state: 'loading' }
  | { state: 'ready'; file: LocalFile }
  /** No PDF. */
  | { state: 'other'; file: LocalFile }
  /** No connection, or a host that doesn't hand its files to other sites: the phone's browser may still get it. */
  | { state: 'unreachable' }
  | { state: 'missing' }

/** The format lets its mark stand anywhere in the first kilobyte. */
const isPdf = async ({ blob }: LocalFile) => (await blob.slice(0, 1024).text()).includes('%PDF-')

/** Fetches the document when its page opens. */
export function usePdf(address: string | undefined) {
  const pdf = shallowRef<Fetched>({ state: 'missing' })

  async function load() {
    if (!address) return
    pdf.value = { state: 'loading' }
    const reply = await quietly(http.download(address))
    if (!reply) pdf.value = { state: 'unreachable' }
    else if (reply.status !== 200) pdf.value = { state: 'missing' }
    else pdf.value = { state: (await isPdf(reply.file)) ? 'ready' : 'other', file: reply.file }
  }

  usePage().onLoad(load)
  return { pdf, load }
}
