import { type ArtRecord, findRecord, readRecords } from '../../art/records.ts'
import type { Shape } from '../../art/shape.ts'
import { laterRecords } from '../later-records.ts'
import { deckRecord, onClick } from '../record-types.ts'
import { readNumberings } from '../text/numberings.ts'
import type { Numbering } from '../text/paragraph-format.ts'

/** What a shape is for. */
export interface ShapeRole {
  /** the frame that it fills, as modern files name it */
  readonly placeholder?: string
  /** the line of every slide that a master has room for in this shape */
  readonly pageLine?: 'date' | 'number' | 'footer'
  /** what a click on it does */
  readonly action?: ArtRecord
  readonly numberings: readonly (Numbering | undefined)[]
}

/** by the number that files have for them; those of masters come first */
const placeholders = [
  undefined,
  'title',
  'body',
  'ctrTitle',
  'subTitle',
  'sldImg',
  'body',
  'dt',
  'sldNum',
  'ftr',
  'hdr',
  'sldImg',
  'body',
  'title',
  'body',
  'ctrTitle',
  'subTitle',
  'title',
  'body',
  'obj',
  'chart',
  'tbl',
  'clipArt',
  'dgm',
  'media',
  'obj',
  'pic',
]

const pageLines = new Map<string | undefined, ShapeRole['pageLine']>([
  ['dt', 'date'],
  ['sldNum', 'number'],
  ['ftr', 'footer'],
])

/** in the record of a placeholder */
const kindOffset = 4

export function readRole({ role }: Shape): ShapeRole {
  const records = role ? readRecords(role) : []
  const frame = findRecord(records, deckRecord.placeholder)?.content
  const number = frame && frame.length > kindOffset ? frame.u8(kindOffset) : 0
  const placeholder = placeholders[number]
  const action = findRecord(records, deckRecord.action, onClick)
  return {
    placeholder,
    pageLine: pageLines.get(placeholder),
    action: action && findRecord(readRecords(action.content), deckRecord.actionHead),
    numberings: readNumberings(laterRecords(records)),
  }
}
