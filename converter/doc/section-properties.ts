import { attempt } from '../attempt.ts'
import { type BinaryView, nothing } from '../container/binary-view.ts'
import { countingFormatOf } from '../counting-formats.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocumentHead } from './document-head.ts'
import { readBorder, readShortBorder, textDirections } from './look-values.ts'
import { applyModifiers, type ModifierReader } from './modifiers.ts'
import { PlaceTable } from './place-table.ts'
import { PropertySet } from './property-set.ts'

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
const formatPlace = 2

export function readSections(head: DocumentHead): Section[] {
  const places = new PlaceTable(head.table('sections'), sectionSize)
  return Array.from({ length: places.count }, (_, index) => {
    const place = places.record(index).u32(formatPlace)
    const read = () => head.main.part(place + 2, head.main.u16(place))
    const format = (place !== noFormat && attempt('The format of a section', read)) || nothing
    return { end: places.place(index + 1), ...readFormat(head.modernList(format)) }
  })
}

interface Draft {
  readonly properties: PropertySet
  /** Only then does `firstNumber` count. Programs keep that number when somebody switches it off. */
  restartsNumbers: boolean
  firstNumber: number | undefined
  headers: number
}

function readFormat(format: BinaryView): Omit<Section, 'end'> {
  const properties = new PropertySet()
  // In 1/20 pt: letter paper with wide margins
  properties.set('w:pgSz', { 'w:w': 12240, 'w:h': 15840 })
  properties.set('w:pgMar', {
    'w:left': 1800,
    'w:right': 1800,
    'w:top': 1440,
    'w:bottom': 1440,
    'w:header': 720,
    'w:footer': 720,
    'w:gutter': 0,
  })
  const draft: Draft = { properties, restartsNumbers: false, firstNumber: undefined, headers: 0 }
  applyModifiers([format], readers, draft)
  const { restartsNumbers, firstNumber } = draft
  if (restartsNumbers && firstNumber !== undefined) {
    properties.set('w:pgNumType', { 'w:start': firstNumber })
  }
  return { properties: properties.toElements(), headers: draft.headers }
}

type Reader = ModifierReader<Draft>

const length =
  (name: string, attribute: string): Reader =>
  ({ properties }, value) =>
    properties.set(name, { [attribute]: value.i16(0) })

const size =
  (attribute: string): Reader =>
  ({ properties }, value) =>
    properties.set('w:pgSz', { [attribute]: value.u16(0) })

const pageBorder =
  (side: string, read: typeof readBorder): Reader =>
  ({ properties }, value) => {
    const border = read(value, 0, side)
    if (border) properties.setInside('w:pgBorders', border)
  }

const columnLength =
  (attribute: string): Reader =>
  ({ properties }, value) => {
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

const restarts = ['continuous', 'eachSect', 'eachPage']
const borderedPages = ['allPages', 'firstPage', 'notFirstPage']
const begins = ['continuous', 'nextColumn', 'nextPage', 'evenPage', 'oddPage']
const chapterSeparators = ['hyphen', 'period', 'colon', 'emDash', 'enDash']
const lineRestarts = ['newPage', 'newSection', 'continuous']
const verticalAligns = ['top', 'center', 'both', 'bottom']
const grids = ['default', 'linesAndChars', 'lines', 'snapToChars']

const readers: ReadonlyMap<number, Reader> = new Map<number, Reader>([
  [
    0x3000,
    ({ properties }, value) =>
      properties.set('w:pgNumType', { 'w:chapSep': chapterSeparators[value.u8(0)] ?? 'hyphen' }),
  ],
  [
    0x3001,
    ({ properties }, value) => properties.set('w:pgNumType', { 'w:chapStyle': value.u8(0) }),
  ],
  [
    0x3009,
    ({ properties }, value) => properties.setValue('w:type', begins[value.u8(0)] ?? 'nextPage'),
  ],
  [0x300a, ({ properties }, value) => properties.setFlag('w:titlePg', value.u8(0) !== 0)],
  [0x500b, ({ properties }, value) => properties.set('w:cols', { 'w:num': value.u16(0) + 1 })],
  [0x900c, length('w:cols', 'w:space')],
  [0x3019, ({ properties }, value) => properties.set('w:cols', { 'w:sep': value.u8(0) })],
  [0x3005, ({ properties }, value) => properties.set('w:cols', { 'w:equalWidth': value.u8(0) })],
  [0xf203, columnLength('w:w')],
  [0xf204, columnLength('w:space')],
  [
    0x3011,
    (draft, value) => {
      draft.restartsNumbers = value.u8(0) !== 0
    },
  ],
  [
    0x3014,
    (draft, value) => {
      draft.headers = value.u8(0)
    },
  ],
  [
    0x300e,
    ({ properties }, value) =>
      properties.set('w:pgNumType', { 'w:fmt': countingFormatOf(value.u8(0)) }),
  ],
  [
    0x501c,
    (draft, value) => {
      draft.firstNumber = value.u16(0)
    },
  ],
  [
    0x7044,
    (draft, value) => {
      draft.firstNumber = value.u32(0)
    },
  ],
  [0x303c, noteRestart('w:footnotePr')],
  [0x303e, noteRestart('w:endnotePr')],
  [0x5040, noteNumber('w:footnotePr')],
  [0x5042, noteNumber('w:endnotePr')],
  [0xb01f, size('w:w')],
  [0xb020, size('w:h')],
  [0xb021, length('w:pgMar', 'w:left')],
  [0xb022, length('w:pgMar', 'w:right')],
  [0x9023, length('w:pgMar', 'w:top')],
  [0x9024, length('w:pgMar', 'w:bottom')],
  [0xb017, length('w:pgMar', 'w:header')],
  [0xb018, length('w:pgMar', 'w:footer')],
  [0xb025, length('w:pgMar', 'w:gutter')],
  [
    0x5032,
    ({ properties }, value) =>
      properties.set('w:docGrid', { 'w:type': grids[value.u16(0)] ?? 'default' }),
  ],
  [0x9031, length('w:docGrid', 'w:linePitch')],
  [
    0x301a,
    ({ properties }, value) =>
      properties.setValue('w:vAlign', verticalAligns[value.u8(0)] ?? 'top'),
  ],
  [
    0x5033,
    ({ properties }, value) => {
      const direction = textDirections[value.u16(0)]
      if (direction) properties.setValue('w:textDirection', direction)
    },
  ],
  [0x5015, ({ properties }, value) => properties.set('w:lnNumType', { 'w:countBy': value.u16(0) })],
  [
    0x3013,
    ({ properties }, value) =>
      properties.set('w:lnNumType', { 'w:restart': lineRestarts[value.u8(0)] ?? 'newPage' }),
  ],
  // 1/4096 pt that letters stand further apart, or closer
  [0x7030, ({ properties }, value) => properties.set('w:docGrid', { 'w:charSpace': value.i32(0) })],
  ...['w:top', 'w:left', 'w:bottom', 'w:right'].flatMap((side, index): [number, Reader][] => [
    [0x702b + index, pageBorder(side, readShortBorder)],
    [0xd234 + index, pageBorder(side, readBorder)],
  ]),
  [
    0x522f,
    ({ properties }, value) =>
      properties.set('w:pgBorders', {
        'w:display': borderedPages[value.u16(0) & 7] ?? 'allPages',
        'w:offsetFrom': (value.u16(0) >> 5) & 7 ? 'page' : 'text',
      }),
  ],
])
