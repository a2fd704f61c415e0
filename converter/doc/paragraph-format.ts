import type { BinaryView } from '../container/binary-view.ts'
import { deepestTable, levelCount } from '../docx/text-limits.ts'
import { property } from '../word-elements.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { frameReaders } from './frame-format.ts'
import {
  noBorder,
  readBorder,
  readShading,
  readShortBorder,
  readShortShading,
} from './look-values.ts'
import { namesLongList, paragraphCodes } from './modifier-codes.ts'
import {
  applyModifiers,
  forEachModifier,
  type ModifierReader,
  removedStopSize,
} from './modifiers.ts'
import { PropertySet } from './property-set.ts'
import { styleId } from './style-id.ts'
import { readTabs } from './tab-stops.ts'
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

/** A list may name the place of another one that belongs to it. */
function withLongLists(list: BinaryView, readLong: LongListReader): BinaryView[] {
  const lists = [list]
  forEachModifier(list, (code, value) => {
    if (namesLongList.has(code)) lists.push(readLong(value.u32(0)))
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
    paragraphCodes.style,
    (draft, value) => {
      draft.style = value.u16(0)
    },
  ],
  [
    paragraphCodes.paperAlignment,
    (draft, value) => {
      draft.properties.setValue('w:jc', alignments.get(value.u8(0)) ?? 'both')
      draft.hasPaperAlign = true
    },
  ],
  [
    paragraphCodes.alignment,
    (draft, value) => {
      draft.properties.setValue('w:jc', alignments.get(value.u8(0)) ?? 'both')
      draft.hasPaperAlign = false
    },
  ],
  [paragraphCodes.rightToLeft, flag('w:bidi')],
  [paragraphCodes.keepLines, flag('w:keepLines')],
  [paragraphCodes.keepNext, flag('w:keepNext')],
  [paragraphCodes.pageBreakBefore, flag('w:pageBreakBefore')],
  [paragraphCodes.widowControl, flag('w:widowControl')],
  [paragraphCodes.contextualSpacing, flag('w:contextualSpacing')],
  [paragraphCodes.noLineNumbers, flag('w:suppressLineNumbers')],
  [paragraphCodes.wordWrap, flag('w:wordWrap')],
  [paragraphCodes.hangingPoints, flag('w:overflowPunct')],
  [paragraphCodes.gapsAtLatin, flag('w:autoSpaceDE')],
  [paragraphCodes.gapsAtDigits, flag('w:autoSpaceDN')],
  [paragraphCodes.snapToGrid, flag('w:snapToGrid')],
  [paragraphCodes.spaceBefore, length('w:spacing', 'w:before')],
  [paragraphCodes.spaceAfter, length('w:spacing', 'w:after')],
  [
    paragraphCodes.autoSpaceBefore,
    ({ properties }, value) => properties.set('w:spacing', { 'w:beforeAutospacing': value.u8(0) }),
  ],
  [
    paragraphCodes.autoSpaceAfter,
    ({ properties }, value) => properties.set('w:spacing', { 'w:afterAutospacing': value.u8(0) }),
  ],
  [paragraphCodes.lineHeight, readLineHeight],
  [paragraphCodes.paperLeft, paperIndent('left')],
  [paragraphCodes.left, length('w:ind', 'w:left')],
  [paragraphCodes.paperRight, paperIndent('right')],
  [paragraphCodes.right, length('w:ind', 'w:right')],
  // An older code and a newer one
  [paragraphCodes.olderFirstLine, length('w:ind', 'w:firstLine')],
  [paragraphCodes.firstLine, length('w:ind', 'w:firstLine')],
  [paragraphCodes.tabs, ({ properties }, value) => readTabs(properties, value, 2)],
  [
    paragraphCodes.tabChange,
    ({ properties }, value) => readTabs(properties, value, removedStopSize),
  ],
  [
    paragraphCodes.olderShading,
    ({ properties }, value) => properties.set('w:shd', readShortShading(value)),
  ],
  [paragraphCodes.shading, ({ properties }, value) => properties.set('w:shd', readShading(value))],
  [paragraphCodes.olderTopBorder, border('w:top', readShortBorder)],
  [paragraphCodes.olderLeftBorder, border('w:left', readShortBorder)],
  [paragraphCodes.olderBottomBorder, border('w:bottom', readShortBorder)],
  [paragraphCodes.olderRightBorder, border('w:right', readShortBorder)],
  [paragraphCodes.olderBorderBetween, border('w:between', readShortBorder)],
  [paragraphCodes.topBorder, border('w:top', readBorder)],
  [paragraphCodes.leftBorder, border('w:left', readBorder)],
  [paragraphCodes.bottomBorder, border('w:bottom', readBorder)],
  [paragraphCodes.rightBorder, border('w:right', readBorder)],
  [paragraphCodes.borderBetween, border('w:between', readBorder)],
  [
    paragraphCodes.list,
    ({ properties }, value) => {
      // Negative ones and the last one take a numbering away.
      const list = value.i16(0)
      const id = list > 0 && list < 0x7ff ? list : 0
      properties.setInside('w:numPr', property('w:numId', id))
    },
  ],
  [
    paragraphCodes.listLevel,
    ({ properties }, value) =>
      properties.setInside('w:numPr', property('w:ilvl', Math.min(value.u8(0), levelCount - 1))),
  ],
  [
    paragraphCodes.outlineLevel,
    ({ properties }, value) => properties.setValue('w:outlineLvl', value.u8(0)),
  ],
  ...frameReaders,
  [
    paragraphCodes.isInTable,
    (draft, value) => {
      draft.isInTable = value.u8(0) !== 0
    },
  ],
  [
    paragraphCodes.depth,
    (draft, value) => {
      draft.depth = value.u32(0)
    },
  ],
  [
    paragraphCodes.endsRow,
    (draft, value) => {
      draft.endsRow = value.u8(0) !== 0
    },
  ],
  // The same for a row of an inner table
  [
    paragraphCodes.endsInnerRow,
    (draft, value) => {
      draft.endsRow ||= value.u8(0) !== 0
    },
  ],
  [
    paragraphCodes.endsInnerCell,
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
