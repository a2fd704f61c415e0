import { hexDigits } from '#common/hex-digits.ts'
import { filledFlag, option, strokedFlag } from '../../art/option-numbers.ts'
import { type ArtRecord, findRecord, recordType } from '../../art/records.ts'
import { readShape, type Shape } from '../../art/shape.ts'
import { ShapeOptions } from '../../art/shape-options.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { lostType, readInnerRecords, readIntactRecords } from '../intact-records.ts'
import { deckRecord } from '../record-types.ts'

/** A slide or master. */
export interface StoredPage {
  readonly records: readonly ArtRecord[]
  /** the id of the master that it starts from; 0 for those that start from none */
  readonly masterId: number
  /** It is laid out to show a title and nothing else. */
  readonly isTitle: boolean
  /** what it takes over from its master */
  readonly showsMaster: boolean
  readonly hasMasterColors: boolean
  readonly hasMasterBackground: boolean
  /** back to front */
  readonly shapes: readonly Shape[]
  readonly background?: Shape
  /** "rrggbb" of the colours that it names by number */
  readonly colors: readonly string[]
}

/** in the head of a page */
const offset = { layout: 0, master: 12, flags: 20 } as const

/** the numbers of the layouts for a title with a subtitle, and for the master of such slides */
const titleLayouts = [0, 2]
const flags = { objects: 1, colors: 2, background: 4 } as const
const usualFlags = flags.objects | flags.colors | flags.background

/** Stands for one that is lost as a whole. */
export const lostPage: StoredPage = {
  records: [],
  masterId: 0,
  isTitle: false,
  showsMaster: true,
  hasMasterColors: true,
  hasMasterBackground: true,
  shapes: [],
  colors: [],
}

export function readPage({ content }: ArtRecord, budget: ReadingBudget): StoredPage {
  budget.readText(content.length)
  const records = readIntactRecords(content)
  const head = findRecord(records, deckRecord.pageHead)?.content
  if (!head && !records.some(({ type }) => type === lostType)) {
    throw new Error('A page says nothing of itself.')
  }
  const bits = head?.u16(offset.flags) ?? usualFlags
  const drawing = readInnerRecords(records, deckRecord.drawing)
  const drawn = readInnerRecords(drawing, recordType.drawing)
  return {
    records,
    masterId: head?.u32(offset.master) ?? 0,
    isTitle: head !== undefined && titleLayouts.includes(head.u32(offset.layout)),
    showsMaster: (bits & flags.objects) !== 0,
    hasMasterColors: (bits & flags.colors) !== 0,
    hasMasterBackground: (bits & flags.background) !== 0,
    ...readDrawn(drawn),
    colors: readColors(records),
  }
}

function readDrawn(drawn: readonly ArtRecord[]): Pick<StoredPage, 'shapes' | 'background'> {
  if (drawn.some(({ type }) => type === lostType)) {
    const found = readShapes(drawn, 0)
    return {
      // Only the group around all shapes and the background have no place.
      shapes: found.flatMap(shape => (shape.place ? shape : shape.members)),
      background: found.find(({ isBackground }) => isBackground),
    }
  }
  const all = findRecord(drawn, recordType.group)
  const background = findRecord(drawn, recordType.shape)
  // The first record is that of the group itself.
  const [, ...members] = all ? readIntactRecords(all.content) : []
  return {
    shapes: readShapes(members, 1),
    background: background && readShape(background),
  }
}

/** Of a shape that has lost its beginning, the text still stands in its place. */
function readShapes(records: readonly ArtRecord[], depth: number): Shape[] {
  return records.flatMap((record, index) => {
    if (record.type !== recordType.text) return readShape(record, depth, readIntactRecords) ?? []
    const inFront = records.slice(Math.max(0, index - 2), index)
    const place = findRecord(inFront, recordType.place)?.content
    const role = findRecord(inFront, recordType.role)?.content
    return place ? { ...bareText, place, role, text: record.content } : []
  })
}

/** A text with nothing around it */
export const bareText: Shape = {
  id: 0,
  preset: 1,
  flipH: false,
  flipV: false,
  // without a fill and a line
  options: new ShapeOptions(
    new Map([
      [option.fillFlags, filledFlag << 16],
      [option.lineFlags, strokedFlag << 16],
    ]),
    new Map(),
  ),
  members: [],
  isBackground: false,
}

/** Pages may also have schemes that a person can choose from; this one is in use. */
const schemeInUse = 1

/** bytes of a colour: red, green, blue, and one without a meaning */
const colorSize = 4

function readColors(records: readonly ArtRecord[]): string[] {
  const scheme = findRecord(records, deckRecord.colorScheme, schemeInUse)?.content
  if (!scheme) return []
  return Array.from({ length: Math.floor(scheme.length / colorSize) }, (_, index) =>
    hexDigits([0, 1, 2].map(at => scheme.u8(index * colorSize + at))),
  )
}
