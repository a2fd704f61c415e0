import type { BinaryView } from '../container/binary-view.ts'
import { fixedUnit } from '../drawing/vml/read-vml-values.ts'
import { listHeadSize, shortPairs } from './number-list.ts'
import { type ArtRecord, recordType } from './records.ts'

/** The numbers of what a shape may say about itself. */
export const option = {
  rotation: 4,
  textLeft: 129,
  textTop: 130,
  textRight: 131,
  textBottom: 132,
  textWrap: 133,
  textAnchor: 135,
  textFlow: 136,
  textTurn: 137,
  textFlags: 191,
  letters: 192,
  letterSize: 195,
  letterFont: 197,
  letterFlags: 255,
  cropTop: 256,
  cropBottom: 257,
  cropLeft: 258,
  cropRight: 259,
  picture: 260,
  pictureClear: 263,
  pictureContrast: 264,
  pictureBrightness: 265,
  pictureFlags: 319,
  pathLeft: 320,
  pathTop: 321,
  pathRight: 322,
  pathBottom: 323,
  pathKind: 324,
  pathPoints: 325,
  pathParts: 326,
  pathGuides: 342,
  firstAdjustment: 327,
  fillType: 384,
  fillColor: 385,
  fillOpacity: 386,
  fillBackColor: 387,
  fillBackOpacity: 388,
  fillPicture: 390,
  fillAngle: 395,
  fillFocus: 396,
  fillToLeft: 397,
  fillToTop: 398,
  fillToRight: 399,
  fillToBottom: 400,
  fillColors: 407,
  fillFlags: 447,
  lineColor: 448,
  lineOpacity: 449,
  lineWidth: 459,
  lineDashes: 462,
  lineStart: 464,
  lineEnd: 465,
  lineStartWidth: 466,
  lineStartLength: 467,
  lineEndWidth: 468,
  lineEndLength: 469,
  lineJoin: 470,
  lineCap: 471,
  lineFlags: 511,
  shadowKind: 512,
  shadowColor: 513,
  shadowOtherColor: 514,
  shadowOpacity: 516,
  shadowRight: 517,
  shadowDown: 518,
  shadowOtherRight: 519,
  shadowOtherDown: 520,
  /** The next four are a matrix, by which the shadow leans. */
  shadowXToX: 521,
  shadowYToX: 522,
  shadowXToY: 523,
  shadowYToY: 524,
  shadowOriginX: 528,
  shadowOriginY: 529,
  shadowFlags: 575,
  master: 769,
  name: 896,
  wrapLeft: 900,
  wrapTop: 901,
  wrapRight: 902,
  wrapBottom: 903,
  alignH: 911,
  originH: 912,
  alignV: 913,
  originV: 914,
  tableFlags: 927,
  shapeFlags: 959,
} as const

/** What `fillType` says */
export const fillTypes = {
  solid: 0,
  pattern: 1,
  texture: 2,
  picture: 3,
  /** This one and all others below `behind` are gradients. */
  firstGradient: 4,
  /** The shape shows the part of the page's background that lies behind it. */
  behind: 9,
} as const
/** What `pathKind` says of a path that has points only */
export const pathKinds = { openLines: 0, closedLines: 1, openCurves: 2, closedCurves: 3 } as const

/** of `fillFlags` and `lineFlags` */
export const filledFlag = 0x10
export const strokedFlag = 0x08
/** of `fillFlags`: colours run in another direction when the shape is turned */
export const turningFillFlag = 0x20
/** of `shadowFlags` */
export const shadowedFlag = 0x02
/** of `letterFlags` */
export const letterFlag = { italic: 0x10, bold: 0x20 } as const
/** of `letterFlags`: the letters are the shape */
export const letteredFlag = 0x4000

/** of `textFlags`: the shape grows with its text */
export const fitsTextFlag = 0x02
/** of `pictureFlags` */
export const pictureFlag = { twoTone: 0x02, grey: 0x04 } as const
/** of `shapeFlags` */
export const hiddenFlag = 0x02
export const behindFlag = 0x20

const optionRecords: ReadonlySet<number> = new Set([
  recordType.options,
  recordType.moreOptions,
  recordType.evenMoreOptions,
])

/** Bytes of an option: two for its number with flags, four for its value */
const optionSize = 6
const idMask = 0x3fff
/** The value is the length of data that stand behind all options. */
const hasDataFlag = 0x8000

export class ShapeOptions {
  readonly #values: ReadonlyMap<number, number>
  readonly #data: ReadonlyMap<number, BinaryView>

  constructor(values: ReadonlyMap<number, number>, data: ReadonlyMap<number, BinaryView>) {
    this.#values = values
    this.#data = data
  }

  number(id: number): number | undefined {
    return this.#values.get(id)
  }

  /** Of a number that isn't whole: an angle, a share or a size. */
  fraction(id: number): number | undefined {
    const value = this.#values.get(id)
    return value === undefined ? undefined : value / fixedUnit
  }

  /** Several flags share one number, whose upper half says which of them count. */
  flag(id: number, bit: number): boolean | undefined {
    const flags = this.#values.get(id) ?? 0
    return flags & (bit << 16) ? (flags & bit) !== 0 : undefined
  }

  data(id: number): BinaryView | undefined {
    return this.#data.get(id)
  }

  /** These options, and those `below` for what these leave open. */
  over(below: ShapeOptions): ShapeOptions {
    const values = new Map(below.#values)
    const data = new Map(below.#data)
    for (const [id, value] of this.#values) {
      values.set(id, isFlags(id) ? joinFlags(values.get(id) ?? 0, value) : value)
      data.delete(id)
    }
    for (const [id, content] of this.#data) data.set(id, content)
    return new ShapeOptions(values, data)
  }

  text(id: number): string | undefined {
    const data = this.#data.get(id)
    return data?.text(0, data.length >> 1).split('\0')[0]
  }
}

/** A record has as many options as its instance says, each a number, and then the data that didn't fit into numbers. */
export function readOptions(records: readonly ArtRecord[]): ShapeOptions {
  const values = new Map<number, number>()
  const data = new Map<number, BinaryView>()
  for (const { type, instance, content } of records) {
    if (!optionRecords.has(type)) continue
    let dataAt = instance * optionSize
    for (
      let at = 0;
      at < instance * optionSize && at + optionSize <= content.length;
      at += optionSize
    ) {
      const code = content.u16(at)
      const id = code & idMask
      const value = content.i32(at + 2)
      values.set(id, isFlags(id) ? joinFlags(values.get(id) ?? 0, value) : value)
      if (!(code & hasDataFlag)) continue
      const length = lengthOf(id, content, dataAt, content.u32(at + 2))
      if (dataAt + length > content.length) break
      data.set(id, content.part(dataAt, length))
      dataAt += length
    }
  }
  return new ShapeOptions(values, data)
}

/** Options that are lists */
const lists: ReadonlySet<number> = new Set([
  option.pathPoints,
  option.pathParts,
  option.pathGuides,
  option.fillColors,
  // Of places for connectors, handles, text areas, dashes and the outline that text flows around
  ...[337, 338, 341, 343, 463, 899],
])

/** The length of a list is told with its head or without. */
function lengthOf(id: number, content: BinaryView, at: number, told: number): number {
  if (!lists.has(id) || at + listHeadSize > content.length) return told
  const size = content.u16(at + 4)
  const entries = content.u16(at) * (size >= shortPairs ? 4 : size)
  return entries === told ? told + listHeadSize : told
}

/** The last option of each kind is all flags of that kind. */
function isFlags(id: number): boolean {
  return (id & 0x3f) === 0x3f
}

/** The upper half says which flags count. */
function joinFlags(below: number, above: number): number {
  const counted = above >>> 16
  return (below & ~counted) | above
}
