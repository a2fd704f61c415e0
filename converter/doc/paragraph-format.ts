import type { BinaryView } from '../container/binary-view.ts'
import { deepestTable, levelCount } from '../docx/text-limits.ts'
import { property } from '../word-elements.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { frameReaders } from './frame-format.ts'
import {
  noBorder,
  readBorder,
  readShading,
  readShortBorder,
  readShortShading,
} from './look-values.ts'
import {
  applyModifiers,
  forEachModifier,
  type ModifierReader,
  removedStopSize,
} from './modifiers.ts'
import { PropertySet } from './property-set.ts'
import { styleId } from './style-id.ts'
import { type RowFormat, readRowFormat } from './tables/row-format.ts'

/** How a paragraph stands, and what its end means for the table around it. */
export interface ParagraphFormat {
  readonly style: number
  /** what `w:pPr` holds */
  readonly properties: readonly XmlElement[]
  /** how many tables it stands in */
  readonly depth: number
  /** In inner tables the end of a cell looks like that of a paragraph. */
  readonly endsInnerCell: boolean
  /** for a paragraph without text that ends a row and says how the row looks */
  readonly row?: RowFormat
}

interface Draft {
  style: number
  readonly properties: PropertySet
  isInTable: boolean
  depth: number
  endsInnerCell: boolean
  endsRow: boolean
  /** "left" and "right" are meant on paper, not in the direction of the text. */
  hasPaperAlign: boolean
  /** twips, on paper. Programs mostly say the same once more in the direction of the text, which then counts. */
  readonly paperIndents: Map<Side, number>
}

type Side = 'left' | 'right'

/** Reads the list of modifiers at this place of the file's data. */
type LongListReader = (place: number) => BinaryView

/**
 * The first list begins with the number of the paragraph's style. `readLong` gives a list that is too long for its place,
 * `runsLeft` says whether text of a style is written from right to left.
 */
export function readParagraphFormat(
  format: BinaryView,
  changes: BinaryView,
  readLong: LongListReader,
  runsLeft: (style: number) => boolean,
): ParagraphFormat {
  const hasStyle = format.length >= 2
  const lists = hasStyle ? [...withLongLists(format.from(2), readLong), changes] : [changes]
  const draft = startDraft(hasStyle ? format.u16(0) : 0)
  applyModifiers(lists, readers, draft)
  const { style, properties, endsInnerCell, endsRow } = draft
  properties.setValue('w:pStyle', styleId(style))
  return {
    style,
    properties: finish(draft, runsLeft(style)),
    depth: Math.min(Math.max(draft.depth, draft.isInTable ? 1 : 0), deepestTable),
    endsInnerCell,
    row: endsRow ? readRowFormat(lists) : undefined,
  }
}

/** What a style or a list's level says about paragraphs. `runsLeft` holds for what it builds on. */
export function readParagraphProperties(list: BinaryView, runsLeft = false): XmlElement[] {
  const draft = startDraft(0)
  applyModifiers([list], readers, draft)
  return finish(draft, runsLeft)
}

function startDraft(style: number): Draft {
  return {
    style,
    properties: new PropertySet(),
    isInTable: false,
    depth: 0,
    endsInnerCell: false,
    endsRow: false,
    hasPaperAlign: false,
    paperIndents: new Map(),
  }
}

const opposites: ReadonlyMap<string, Side> = new Map([
  ['left', 'right'],
  ['right', 'left'],
])

function finish(
  { properties, hasPaperAlign, paperIndents }: Draft,
  styleRunsLeft: boolean,
): XmlElement[] {
  const runsLeft = directionOf(properties.find('w:bidi')) ?? styleRunsLeft
  for (const [side, indent] of paperIndents) {
    const name = `w:${runsLeft ? opposites.get(side) : side}`
    const isKnown = properties.find('w:ind')?.attributes[name] !== undefined
    if (!isKnown) properties.set('w:ind', { [name]: indent })
  }
  const elements = properties.toElements()
  if (!runsLeft || !hasPaperAlign) return elements
  return elements.map(element => {
    const opposite = opposites.get(element.attributes['w:val'] ?? '')
    return element.name === 'w:jc' && opposite ? property('w:jc', opposite) : element
  })
}

/** Whether these properties have text written from right to left. Undefined where they say nothing of it. */
export function directionIn(properties: readonly XmlElement[]): boolean | undefined {
  return directionOf(properties.find(({ name }) => name === 'w:bidi'))
}

const directionOf = (own: XmlElement | undefined): boolean | undefined =>
  own && own.attributes['w:val'] === '1'

/** Codes of the modifiers that name the place of a further list */
const longLists = new Set([0x6645, 0x6646, 0x646b])

/** A list may name the place of another one that belongs to it. */
function withLongLists(list: BinaryView, readLong: LongListReader): BinaryView[] {
  const lists = [list]
  forEachModifier(list, (code, value) => {
    if (longLists.has(code)) lists.push(readLong(value.u32(0)))
  })
  return lists
}

type Reader = ModifierReader<Draft>

/** By number. All others justify: 3 by spaces, 5, 7 and 8 by drawing out Arabic letters, too. */
const alignments = new Map([
  [0, 'left'],
  [1, 'center'],
  [2, 'right'],
  [4, 'distribute'],
  [9, 'thaiDistribute'],
])

const flag =
  (name: string): Reader =>
  ({ properties }, value) =>
    properties.setFlag(name, value.u8(0) !== 0)

const length =
  (name: string, attribute: string): Reader =>
  ({ properties }, value) =>
    properties.set(name, { [attribute]: value.i16(0) })

const paperIndent =
  (side: Side): Reader =>
  ({ paperIndents }, value) =>
    paperIndents.set(side, value.i16(0))

const border =
  (side: string, read: typeof readBorder): Reader =>
  ({ properties }, value) =>
    properties.setInside('w:pBdr', read(value, 0, side) ?? noBorder(side))

const readers: ReadonlyMap<number, Reader> = new Map<number, Reader>([
  [
    0x4600,
    (draft, value) => {
      draft.style = value.u16(0)
    },
  ],
  [
    0x2403,
    (draft, value) => {
      draft.properties.setValue('w:jc', alignments.get(value.u8(0)) ?? 'both')
      draft.hasPaperAlign = true
    },
  ],
  [
    0x2461,
    (draft, value) => {
      draft.properties.setValue('w:jc', alignments.get(value.u8(0)) ?? 'both')
      draft.hasPaperAlign = false
    },
  ],
  [0x2441, flag('w:bidi')],
  [0x2405, flag('w:keepLines')],
  [0x2406, flag('w:keepNext')],
  [0x2407, flag('w:pageBreakBefore')],
  [0x2431, flag('w:widowControl')],
  [0x246d, flag('w:contextualSpacing')],
  [0x240c, flag('w:suppressLineNumbers')],
  [0x2434, flag('w:wordWrap')],
  [0x2435, flag('w:overflowPunct')],
  [0x2437, flag('w:autoSpaceDE')],
  [0x2438, flag('w:autoSpaceDN')],
  [0x2447, flag('w:snapToGrid')],
  [0xa413, length('w:spacing', 'w:before')],
  [0xa414, length('w:spacing', 'w:after')],
  [
    0x245b,
    ({ properties }, value) => properties.set('w:spacing', { 'w:beforeAutospacing': value.u8(0) }),
  ],
  [
    0x245c,
    ({ properties }, value) => properties.set('w:spacing', { 'w:afterAutospacing': value.u8(0) }),
  ],
  [0x6412, readLineHeight],
  [0x840f, paperIndent('left')],
  [0x845e, length('w:ind', 'w:left')],
  [0x840e, paperIndent('right')],
  [0x845d, length('w:ind', 'w:right')],
  // An older code and a newer one
  [0x8411, length('w:ind', 'w:firstLine')],
  [0x8460, length('w:ind', 'w:firstLine')],
  [0xc60d, (draft, value) => readTabs(draft, value, 2)],
  [0xc615, (draft, value) => readTabs(draft, value, removedStopSize)],
  [0x442d, ({ properties }, value) => properties.set('w:shd', readShortShading(value))],
  [0xc64d, ({ properties }, value) => properties.set('w:shd', readShading(value))],
  [0x6424, border('w:top', readShortBorder)],
  [0x6425, border('w:left', readShortBorder)],
  [0x6426, border('w:bottom', readShortBorder)],
  [0x6427, border('w:right', readShortBorder)],
  [0x6428, border('w:between', readShortBorder)],
  [0xc64e, border('w:top', readBorder)],
  [0xc64f, border('w:left', readBorder)],
  [0xc650, border('w:bottom', readBorder)],
  [0xc651, border('w:right', readBorder)],
  [0xc652, border('w:between', readBorder)],
  [
    0x460b,
    ({ properties }, value) => {
      // Negative ones and the last one take a numbering away.
      const list = value.i16(0)
      const id = list > 0 && list < 0x7ff ? list : 0
      properties.setInside('w:numPr', property('w:numId', id))
    },
  ],
  [
    0x260a,
    ({ properties }, value) =>
      properties.setInside('w:numPr', property('w:ilvl', Math.min(value.u8(0), levelCount - 1))),
  ],
  [0x2640, ({ properties }, value) => properties.setValue('w:outlineLvl', value.u8(0))],
  ...frameReaders,
  [
    0x2416,
    (draft, value) => {
      draft.isInTable = value.u8(0) !== 0
    },
  ],
  [
    0x6649,
    (draft, value) => {
      draft.depth = value.u32(0)
    },
  ],
  [
    0x2417,
    (draft, value) => {
      draft.endsRow = value.u8(0) !== 0
    },
  ],
  // The same for a row of an inner table
  [
    0x244c,
    (draft, value) => {
      draft.endsRow ||= value.u8(0) !== 0
    },
  ],
  [
    0x244b,
    (draft, value) => {
      draft.endsInnerCell = value.u8(0) !== 0
    },
  ],
])

/** In 240ths of a line, or in 1/20 pt: lines are at least as high, or exactly so where the number is negative. */
function readLineHeight({ properties }: Draft, value: BinaryView): void {
  const line = value.i16(0)
  const rule = value.i16(2) === 1 ? 'auto' : line < 0 ? 'exact' : 'atLeast'
  properties.set('w:spacing', { 'w:line': Math.abs(line), 'w:lineRule': rule })
}

const tabTypes = ['left', 'center', 'right', 'decimal', 'bar']
const leaders = ['none', 'dot', 'hyphen', 'underscore', 'heavy', 'middleDot']

/**
 * First the places of the stops that are taken away, then the new ones with their kinds. Where `clearedSize` is more than the
 * 2 bytes of a place, a second list stands between them, which nobody needs.
 */
function readTabs({ properties }: Draft, value: BinaryView, clearedSize: number): void {
  const add = (pos: number, attributes: Readonly<Record<string, string>>) => {
    const stop = makeElement('w:tab', { ...attributes, 'w:pos': String(pos) })
    properties.setInside('w:tabs', stop, String(pos))
  }
  const clearedCount = value.u8(0)
  for (let index = 0; index < clearedCount; index++) {
    add(value.i16(1 + index * 2), { 'w:val': 'clear' })
  }
  const added = 1 + clearedCount * clearedSize
  const count = value.u8(added)
  for (let index = 0; index < count; index++) {
    const kind = value.u8(added + 1 + count * 2 + index)
    add(value.i16(added + 1 + index * 2), {
      'w:val': tabTypes[kind & 7] ?? 'left',
      'w:leader': leaders[(kind >> 3) & 7] ?? 'none',
    })
  }
}
