/**
 * The phone's calendar. A browser reaches it only by an event file that the person opens, and can take nothing out of it:
 * `list` and `remove` know only what this app has handed over.
 */
import { localFile, PlatformError } from './basics'
import { loginStorage } from './login'
import { download } from './media/files'

export interface Reminder {
  id: string
  title: string
  /** In milliseconds. */
  start: number
}

interface CalendarEvent extends Omit<Reminder, 'id'> {
  note?: string
  link?: string
}

const KEPT = 'aTime'
const NAME = '【Quarnivox】'
const MINUTES_BEFORE = 5
const LONGEST_LINE_BYTES = 75

/** Calendars differ in what they take for the end of a line, and some refuse a whole file for one control character. */
const escaped = (text: string) =>
  text
    .replace(/[\\;,]/g, '\\$&')
    .replace(/\r\n|[\n\v\f\r\x85\u2028\u2029]/g, '\\n')
    .replace(/\p{Cc}/gu, ' ')
const moment = (ms: number) => new Date(ms).toISOString().replace(/[-:]|\.\d+/g, '')

function folded(line: string) {
  const rows: string[] = []
  let row = ''
  for (const character of line) {
    if (new TextEncoder().encode(row + character).length > LONGEST_LINE_BYTES) {
      rows.push(row)
      row = ' '
    }
    row += character
  }
  return [...rows, row]
}

const eventFile = (id: string, { title, note = '', link = '', start }: CalendarEvent) =>
  [
    'BEGIN:VCALENDAR',
    'VERSION:2.0',
    'PRODID:-//Quarnivox//Calendar//ZH',
    `X-WR-CALNAME:${NAME}`,
    'BEGIN:VEVENT',
    `UID:${id}`,
    `DTSTAMP:${moment(Date.now())}`,
    `DTSTART:${moment(start)}`,
    `SUMMARY:${escaped(title)}`,
    `LOCATION:${escaped(link)}`,
    `DESCRIPTION:${escaped(note)}`,
    'BEGIN:VALARM',
    'ACTION:DISPLAY',
    `DESCRIPTION:${escaped(title)}`,
    `TRIGGER:-PT${MINUTES_BEFORE}M`,
    'END:VALARM',
    'END:VEVENT',
    'END:VCALENDAR',
    '',
  ]
    .flatMap(folded)
    .join('\r\n')

const upcoming = () => (loginStorage.get<Reminder[]>(KEPT) ?? []).filter(({ start }) => start > Date.now())

export const calendar = {
  /** The id of the app's calendar account, for the servers. A browser has no such account, which this id tells them. */
  account: '111',

  async add(event: CalendarEvent) {
    const { title, start } = event
    if (Number.isNaN(new Date(start).getTime())) throw new PlatformError('calendar', '提醒时间不正确')
    const id = `${Date.now()}-${Math.random().toString(36).slice(2)}@quarnivox`
    download(localFile(new Blob([eventFile(id, event)], { type: 'text/calendar' }), 'Quarnivox.ics'))
    loginStorage.set(KEPT, [...upcoming(), { id, title, start }])
    return id
  },

  list: async () => upcoming(),

  async remove(id: string) {
    loginStorage.set(
      KEPT,
      upcoming().filter(reminder => reminder.id !== id),
    )
  },
}
