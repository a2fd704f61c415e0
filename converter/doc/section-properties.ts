/*
 * Turns the table of sections in an old Word file into what a modern one keeps in `w:sectPr`.
 * `readSections` finds where each section ends and which list of modifiers describes it, and
 * `readFormat` applies that list to a draft that already holds a page size and margins. For each
 * modifier, `readers` gives by its code the function that changes the draft. Each section has a
 * draft of its own, so nothing carries over from one to the next. The references to headers and
 * footers are added by the caller.
 */
import { attempt } from '../attempt.ts'
import { type BinaryView, nothing } from '../container/binary-view.ts'
import { countingFormatOf } from '../counting-formats.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocumentHead } from './document-head.ts'
import { readBorder, readShortBorder, textDirections } from './look-values.ts'
import { sectionCodes } from './modifier-codes.ts'
import { applyModifiers, type ModifierReader } from './modifiers.ts'
import { PlaceTable } from './place-table.ts'
import { PropertySet } from './property-set.ts'

/**
 * The caller compares `end` with that of the section before: with ends 120 and 120, the second
 * section has no text.
 */
export interface Section {
  /** the character behind its last one */
  readonly end: number
  /** what `w:sectPr` holds, without headers and footers */
  readonly properties: readonly XmlElement[]
  /** Files before 1997 have a bit for each kind of header or footer that exists. */
  readonly headers: number
}

/** A section with usual pages has no format of its own. */
const noFormat = 0xffff_ffff
/** bytes that are said of each section, with the place of its format */
const sectionSize = 12
/**
 * Counted from the start of the 12 bytes, so the place takes up bytes 2 to 5.
 */
const formatPlace = 2

export function readSections(head: DocumentHead): Section[] {
  const places = new PlaceTable(head.table('sections'), sectionSize)
  // A table of 36 bytes has (36 - 4) / (4 + 12) = 2 sections and three places, so `index + 1`
  // below still has a place for the last one.
  return Array.from({ length: places.count }, (_, index) => {
    const place = places.record(index).u32(formatPlace)
    // Two bytes with the length stand before the list itself. This is a function so that it runs
    // within `attempt`: a format that can't be read costs the section its own look, not the whole
    // document.
    const read = () => head.main.part(place + 2, head.main.u16(place))
    const format = (place !== noFormat && attempt('The format of a section', read)) || nothing
    // An empty list goes the same way, and the section then gets the defaults of `readFormat`.
    return { end: places.place(index + 1), ...readFormat(head.modernList(format)) }
  })
}

interface Draft {
  readonly properties: PropertySet
  /** Only then does `firstNumber` count. Programs keep that number when somebody switches it off. */
  restartsNumbers: boolean
  /**
   * Stays 0 if numbers restart but the list names no first one.
   */
  firstNumber: number
  headers: number
}

function readFormat(format: BinaryView): Omit<Section, 'end'> {
  const properties = new PropertySet()
  // In 1/20 pt: letter paper with wide margins
  properties.set('w:pgSz', { 'w:w': 12240, 'w:h': 15840 })
  // These have to be set before the modifiers. `set` replaces single attributes, so a list that
  // names only a left margin of 1000 keeps the other six values.
  properties.set('w:pgMar', {
    'w:left': 1800,
    'w:right': 1800,
    'w:top': 1440,
    'w:bottom': 1440,
    'w:header': 720,
    'w:footer': 720,
    'w:gutter': 0,
  })
  const draft: Draft = { properties, restartsNumbers: false, firstNumber: 0, headers: 0 }
  applyModifiers([format], readers, draft)
  // Waits for the end of the list, as the switch and the number are separate modifiers that may
  // come in either order. It joins the number format and chapter settings that `w:pgNumType` may
  // already have.
  if (draft.restartsNumbers) properties.set('w:pgNumType', { 'w:start': draft.firstNumber })
  return { properties: properties.toElements(), headers: draft.headers }
}

type Reader = ModifierReader<Draft>

/**
 * Signed, so these lengths can be negative.
 */
const length =
  (name: string, attribute: string): Reader =>
  ({ properties }, value) =>
    properties.set(name, { [attribute]: value.i16(0) })

/**
 * Unsigned, unlike `length`: a page of 40000 would otherwise turn negative.
 */
const size =
  (attribute: string): Reader =>
  ({ properties }, value) =>
    properties.set('w:pgSz', { [attribute]: value.u16(0) })

const pageBorder =
  (side: string, read: typeof readBorder): Reader =>
  ({ properties }, value) => {
    const border = read(value, 0, side)
    // Without a border to read, the side keeps what an earlier modifier gave it.
    if (border) properties.setInside('w:pgBorders', border)
  }

const columnLength =
  (attribute: string): Reader =>
  ({ properties }, value) => {
    // All columns are elements of the same name, so the usual key would leave just the last one.
    // Width and gap also come separately: a width of 4000 and a gap of 720 for column 0 meet under
    // `column 0` in one `w:col`.
    const column = `column ${value.u8(0)}`
    const known = properties.inside('w:cols', column)?.attributes
    const made = makeElement('w:col', { ...known, [attribute]: value.u16(1) })
    properties.setInside('w:cols', made, column)
  }

const noteNumber =
  (notes: string): Reader =>
  ({ properties }, value) => {
    const format = makeElement('w:numFmt', { 'w:val': countingFormatOf(value.u16(0)) })
    properties.setInside(notes, format)
  }

const noteRestart =
  (notes: string): Reader =>
  ({ properties }, value) => {
    const restart = makeElement('w:numRestart', { 'w:val': restarts[value.u8(0)] ?? 'continuous' })
    properties.setInside(notes, restart)
  }

/**
 * In these lists the position is the number in the file, so their order must stay. Numbers beyond
 * the end get the default that the reader names.
 */
const restarts = ['continuous', 'eachSect', 'eachPage']
/**
 * Chosen by the lowest three bits of the border options. 0x21 gives 1, `firstPage`, and its bits
 * from the fifth on give 1, so distances count from the page.
 */
const borderedPages = ['allPages', 'firstPage', 'notFirstPage']
const begins = ['continuous', 'nextColumn', 'nextPage', 'evenPage', 'oddPage']
const chapterSeparators = ['hyphen', 'period', 'colon', 'emDash', 'enDash']
const lineRestarts = ['newPage', 'newSection', 'continuous']
const verticalAligns = ['top', 'center', 'both', 'bottom']
const grids = ['default', 'linesAndChars', 'lines', 'snapToChars']

/**
 * Stands below the lists and helpers because it calls the helpers while the module loads. Where an
 * older and a newer code set the same thing, the one later in the file's list counts. The number
 * of columns is stored as one less: 1 means two columns. The four sides of the page borders must
 * keep their order, since each one's position is added to the first code.
 */
const readers: ReadonlyMap<number, Reader> = new Map<number, Reader>([
  [
    sectionCodes.chapterSeparator,
    ({ properties }, value) =>
      properties.set('w:pgNumType', { 'w:chapSep': chapterSeparators[value.u8(0)] ?? 'hyphen' }),
  ],
  [
    sectionCodes.chapterStyle,
    ({ properties }, value) => properties.set('w:pgNumType', { 'w:chapStyle': value.u8(0) }),
  ],
  [
    sectionCodes.begin,
    ({ properties }, value) => properties.setValue('w:type', begins[value.u8(0)] ?? 'nextPage'),
  ],
  [
    sectionCodes.hasTitlePage,
    ({ properties }, value) => properties.setFlag('w:titlePg', value.u8(0) !== 0),
  ],
  [
    sectionCodes.columnCount,
    ({ properties }, value) => properties.set('w:cols', { 'w:num': value.u16(0) + 1 }),
  ],
  [sectionCodes.columnGap, length('w:cols', 'w:space')],
  [
    sectionCodes.columnLines,
    ({ properties }, value) => properties.set('w:cols', { 'w:sep': value.u8(0) }),
  ],
  [
    sectionCodes.equalColumns,
    ({ properties }, value) => properties.set('w:cols', { 'w:equalWidth': value.u8(0) }),
  ],
  [sectionCodes.widthOfColumn, columnLength('w:w')],
  [sectionCodes.gapOfColumn, columnLength('w:space')],
  [
    sectionCodes.restartsNumbers,
    (draft, value) => {
      draft.restartsNumbers = value.u8(0) !== 0
    },
  ],
  [
    sectionCodes.headers,
    (draft, value) => {
      draft.headers = value.u8(0)
    },
  ],
  [
    sectionCodes.numberFormat,
    ({ properties }, value) =>
      properties.set('w:pgNumType', { 'w:fmt': countingFormatOf(value.u8(0)) }),
  ],
  [
    sectionCodes.olderFirstNumber,
    (draft, value) => {
      draft.firstNumber = value.u16(0)
    },
  ],
  [
    sectionCodes.firstNumber,
    (draft, value) => {
      draft.firstNumber = value.u32(0)
    },
  ],
  [sectionCodes.footnoteRestart, noteRestart('w:footnotePr')],
  [sectionCodes.endnoteRestart, noteRestart('w:endnotePr')],
  [sectionCodes.footnoteFormat, noteNumber('w:footnotePr')],
  [sectionCodes.endnoteFormat, noteNumber('w:endnotePr')],
  [sectionCodes.pageWidth, size('w:w')],
  [sectionCodes.pageHeight, size('w:h')],
  [sectionCodes.leftMargin, length('w:pgMar', 'w:left')],
  [sectionCodes.rightMargin, length('w:pgMar', 'w:right')],
  [sectionCodes.topMargin, length('w:pgMar', 'w:top')],
  [sectionCodes.bottomMargin, length('w:pgMar', 'w:bottom')],
  [sectionCodes.headerDistance, length('w:pgMar', 'w:header')],
  [sectionCodes.footerDistance, length('w:pgMar', 'w:footer')],
  [sectionCodes.gutter, length('w:pgMar', 'w:gutter')],
  [
    sectionCodes.gridKind,
    ({ properties }, value) =>
      properties.set('w:docGrid', { 'w:type': grids[value.u16(0)] ?? 'default' }),
  ],
  [sectionCodes.gridPitch, length('w:docGrid', 'w:linePitch')],
  [
    sectionCodes.verticalAlignment,
    ({ properties }, value) =>
      properties.setValue('w:vAlign', verticalAligns[value.u8(0)] ?? 'top'),
  ],
  [
    sectionCodes.textDirection,
    ({ properties }, value) => {
      // An unknown number sets nothing here, as there is no default to fall back on.
      const direction = textDirections[value.u16(0)]
      if (direction) properties.setValue('w:textDirection', direction)
    },
  ],
  [
    sectionCodes.lineNumbers,
    ({ properties }, value) => properties.set('w:lnNumType', { 'w:countBy': value.u16(0) }),
  ],
  [
    sectionCodes.lineNumberRestart,
    ({ properties }, value) =>
      properties.set('w:lnNumType', { 'w:restart': lineRestarts[value.u8(0)] ?? 'newPage' }),
  ],
  // 1/4096 pt that letters stand further apart, or closer
  [
    sectionCodes.letterGap,
    ({ properties }, value) => properties.set('w:docGrid', { 'w:charSpace': value.i32(0) }),
  ],
  ...['w:top', 'w:left', 'w:bottom', 'w:right'].flatMap((side, index): [number, Reader][] => [
    [sectionCodes.firstOlderBorder + index, pageBorder(side, readShortBorder)],
    [sectionCodes.firstBorder + index, pageBorder(side, readBorder)],
  ]),
  [
    sectionCodes.borderOptions,
    ({ properties }, value) =>
      properties.set('w:pgBorders', {
        'w:display': borderedPages[value.u16(0) & 7] ?? 'allPages',
        'w:offsetFrom': (value.u16(0) >> 5) & 7 ? 'page' : 'text',
      }),
  ],
])
