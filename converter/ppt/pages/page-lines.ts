import { officeCalendar } from '#common/office-calendar.ts'
import { type ArtRecord, findRecord, readRecords } from '../../art/records.ts'
import { deckRecord } from '../record-types.ts'
import { readString } from '../stored-string.ts'

/** The date, footer and number that stand on a slide where its master has room for them. */
export interface PageLines {
  readonly hasDate: boolean
  readonly hasNumber: boolean
  readonly hasFooter: boolean
  readonly date: string
  readonly footer: string
}

/** in the head of the lines */
const offset = { dateForm: 0, flags: 2 } as const
const flags = { date: 0x1, today: 0x2, number: 0x8, footer: 0x20 } as const
/** the instances of strings */
const strings = { date: 0, footer: 2 } as const

/** `instance` tells which pages of the deck the lines are for; a slide's own have none. */
export function readPageLines(
  records: readonly ArtRecord[],
  instance?: number,
): PageLines | undefined {
  const list = findRecord(records, deckRecord.pageLines, instance)
  const inner = list ? readRecords(list.content) : []
  const head = findRecord(inner, deckRecord.pageLinesHead)?.content
  if (!head || head.length < 4) return undefined
  const bits = head.u16(offset.flags)
  return {
    hasDate: (bits & flags.date) !== 0,
    hasNumber: (bits & flags.number) !== 0,
    hasFooter: (bits & flags.footer) !== 0,
    date:
      bits & flags.today
        ? todayAs(head.u16(offset.dateForm))
        : (readString(inner, strings.date) ?? ''),
    footer: readString(inner, strings.footer) ?? '',
  }
}

const long = { day: 'numeric', month: 'long', year: 'numeric' } as const
const time = { hour: 'numeric', minute: 'numeric' } as const

/** by the number that files have for the form of a date */
const dateForms: readonly Intl.DateTimeFormatOptions[] = [
  { dateStyle: 'short' },
  { ...long, weekday: 'long' },
  long,
  long,
  { day: '2-digit', month: 'short', year: '2-digit' },
  { month: 'long', year: '2-digit' },
  { month: 'short', year: '2-digit' },
  { dateStyle: 'short', timeStyle: 'short' },
  { dateStyle: 'short', timeStyle: 'medium' },
  // Where `hour12` is false, midnight may be written as 24.
  { ...time, hourCycle: 'h23' },
  { ...time, second: 'numeric', hourCycle: 'h23' },
  { ...time, hour12: true },
  { ...time, second: 'numeric', hour12: true },
]

/** Today's date in the reader's language, as the program shows dates that follow the day. */
export function todayAs(form: number): string {
  const shown = { ...(dateForms[form] ?? dateForms[0]), ...officeCalendar }
  return new Intl.DateTimeFormat(undefined, shown).format()
}
