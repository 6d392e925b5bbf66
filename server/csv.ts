/** A spreadsheet takes a cell that begins with one of these for a formula. */
const cell = (text: unknown) =>
  `"${String(text ?? '')
    .replace(/^[=+\-@\t\r]/, "'$&")
    .replaceAll('"', '""')}"`

/** A table as a file that a spreadsheet opens. */
export function csvFile(...lines: unknown[][]) {
  const text = lines.map(line => `${line.map(cell).join()}\r\n`).join('')
  return new Response(`\ufeff${text}`, { headers: { 'content-type': 'text/csv; charset=utf-8' } })
}
