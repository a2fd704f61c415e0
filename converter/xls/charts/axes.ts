import { days1904 } from '#common/days.ts'
import { firstDayOf } from '../../drawing/chart/calendar-days.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { colorOf } from '../colors.ts'
import type { RecordReader } from '../record-reader.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { type ChartRecord, ChartRecordType, findFirst } from './chart-records.ts'
import type { ChartValues } from './chart-values.ts'
import { lineElement, textLook, textProperties } from './look.ts'

/** The kinds of axes by number */
export const axisKind = { categories: 0, values: 1 } as const

/** The lines of an axis by number */
const axisLine = { own: 0, grid: 1 } as const
const tickMarks = ['none', 'in', 'out', 'cross']
const labelPlaces = ['none', 'low', 'high', 'nextTo']

export interface AxisPlace {
  readonly id: number
  /** the one that it crosses */
  readonly across: number
  readonly isCategory: boolean
  readonly title: XmlElement | undefined
  /** the axis `across`: it stores where this one crosses it */
  readonly crossed: ChartRecord | undefined
  /**
   * Of an axis of values: the first and the last category stand at the very ends of the axis `across`, not half a step
   * inside.
   */
  readonly reachesEnds?: boolean
}

interface AxisSource {
  readonly globals: WorkbookGlobals
  readonly values: ChartValues
}

/** An axis, or a hidden one where the chart has none. */
export function axisElement(
  axis: ChartRecord | undefined,
  { id, across, crossed, isCategory, title, reachesEnds }: AxisPlace,
  source: AxisSource,
): XmlElement {
  const records = axis?.children ?? []
  const find = (type: number) => findFirst(records, type)
  const { mark, labels, color, turn } = readTick(find(ChartRecordType.tick)?.open())
  const format = find(ChartRecordType.axisFormat)?.open().u16()
  const grid = findLine(records, axisLine.grid)
  const line = findLine(records, axisLine.own)
  const look = textLook('a:defRPr', records, colorOf(color, source.globals), source.globals)
  const dates = isCategory
    ? readDates(find(ChartRecordType.dates), source.globals.from1904)
    : undefined
  return makeElement(dates ? 'c:dateAx' : isCategory ? 'c:catAx' : 'c:valAx', {}, [
    value('c:axId', id),
    ...(isCategory
      ? [categoryScaling(find(ChartRecordType.categoryRange), dates?.limits)]
      : valueScaling(find(ChartRecordType.valueRange))),
    value('c:delete', axis && !isHidden(line) ? 0 : 1),
    grid &&
      makeElement('c:majorGridlines', {}, [
        makeElement('c:spPr', {}, [lineElement(grid, '000000')]),
      ]),
    title,
    makeElement('c:numFmt', {
      formatCode: (format !== undefined && source.values.formatCode(format)) || 'General',
      sourceLinked: format === undefined ? 1 : 0,
    }),
    value('c:majorTickMark', mark),
    value('c:tickLblPos', labels),
    makeElement('c:spPr', {}, [lineElement(line, '000000')]),
    textProperties(look, turn),
    value('c:crossAx', across),
    readCrossing(crossed?.children),
    ...(isCategory ? [] : [value('c:crossBetween', reachesEnds ? 'midCat' : 'between')]),
    dates?.unit,
  ])
}

/** of an axis of categories */
const categoryFlag = { standsBetween: 1, crossedAtEnd: 2, reversed: 4 } as const

interface CategoryRange {
  /** the category at which the other axis crosses this one */
  readonly crossing: number
  readonly flags: number
}

function readCategoryRange(range: ChartRecord): CategoryRange {
  const record = range.open()
  const crossing = record.u16()
  // from how many categories on there is another label, and another tick
  record.skip(4)
  return { crossing, flags: record.u16() }
}

/** Whether an axis of categories begins and ends with one, not half a step before and behind. */
export function reachesEnds(axis: ChartRecord | undefined): boolean {
  const range = findFirst(axis?.children, ChartRecordType.categoryRange)
  return range !== undefined && (readCategoryRange(range).flags & categoryFlag.standsBetween) === 0
}

/** The axis' own line or its grid: each stands behind a record that tells which one it is. */
function findLine(records: readonly ChartRecord[], kind: number): ChartRecord | undefined {
  const head = records.findIndex(
    ({ type, open }) => type === ChartRecordType.axisLine && open().u16() === kind,
  )
  const line = head === -1 ? undefined : records[head + 1]
  return line?.type === ChartRecordType.line ? line : undefined
}

const lineFlag = { automatic: 1, showsAxis: 4 } as const

/** The line of an axis tells whether there is one at all, with its labels. */
function isHidden(line: ChartRecord | undefined): boolean {
  const record = line?.open()
  // colour, dashes and weight
  record?.skip(8)
  return record !== undefined && (record.u16() & (lineFlag.automatic | lineFlag.showsAxis)) === 0
}

interface Tick {
  readonly mark: string
  readonly labels: string
  readonly color: number
  /** degrees counterclockwise */
  readonly turn: number
}

/** the number of a colour */
const black = 8
const automaticTurn = 0x20

function readTick(record: RecordReader | undefined): Tick {
  if (!record) return { mark: 'out', labels: 'nextTo', color: black, turn: 0 }
  const mark = tickMarks[record.u8()] ?? 'out'
  // the marks between these
  record.skip(1)
  const labels = labelPlaces[record.u8()] ?? 'nextTo'
  // the ground, the exact colour, and unused bytes
  record.skip(21)
  const isAutomatic = (record.u16() & automaticTurn) !== 0
  const color = record.u16()
  return { mark, labels, color, turn: isAutomatic ? 0 : readTurn(record.u16()) }
}

/** Stored are up to 90 degrees counterclockwise, then from 91 on clockwise; 255 for letters below each other. */
function readTurn(stored: number): number {
  if (stored > 180) return 0
  return stored > 90 ? 90 - stored : stored
}

function categoryScaling(
  range: ChartRecord | undefined,
  limits?: readonly (XmlElement | undefined)[],
): XmlElement {
  const flags = range ? readCategoryRange(range).flags : 0
  return scaling((flags & categoryFlag.reversed) !== 0, limits)
}

const dateFlag = { autoMin: 1, autoMax: 2, isUsed: 0x10, autoUnit: 0x20 } as const
const timeUnits = ['days', 'months', 'years']

/** Undefined for an axis whose points stand side by side, whatever their dates. */
function readDates(dates: ChartRecord | undefined, from1904: boolean) {
  const record = dates?.open()
  if (!record) return undefined
  const [min, max] = [record.u16(), record.u16()]
  // the steps between labels and between ticks, with their units
  record.skip(8)
  const unit = record.u16()
  // where the other axis crosses this one
  record.skip(2)
  const flags = record.u16()
  if (!(flags & dateFlag.isUsed)) return undefined
  const limit = (name: string, automatic: number, stored: number) =>
    flags & automatic ? undefined : value(name, dayOfLimit(stored, unit, from1904))
  const limits = [limit('c:min', dateFlag.autoMin, min), limit('c:max', dateFlag.autoMax, max)]
  // Limits in months or years are the first days of these, and hold for all of their days.
  const isChosen = !(flags & dateFlag.autoUnit) || (unit > 0 && limits.some(Boolean))
  const unitName = timeUnits[unit]
  return { limits, unit: isChosen && unitName ? value('c:baseTimeUnit', unitName) : undefined }
}

/** Limits are stored in the unit of their axis: months and years count from the first year of the workbook. */
function dayOfLimit(stored: number, unit: number, from1904: boolean): number {
  const year = from1904 ? 1904 : 1900
  const start = from1904 ? days1904 : 0
  if (timeUnits[unit] === 'months') return firstDayOf(year, stored) - start
  return timeUnits[unit] === 'years' ? firstDayOf(year + stored, 0) - start : stored
}

/** of an axis of values */
const valueFlag = {
  autoMin: 1,
  autoMax: 2,
  autoUnit: 4,
  autoCrossing: 0x10,
  logarithmic: 0x20,
  reversed: 0x40,
  crossedAtEnd: 0x80,
} as const

interface ValueRange {
  readonly min: number
  readonly max: number
  /** from one label to the next */
  readonly unit: number
  /** the value at which the other axis crosses this one */
  readonly crossing: number
  readonly flags: number
}

/** The record itself has the exponents of logarithmic axes. */
function readValueRange(range: ChartRecord): ValueRange {
  const record = range.open()
  const [min, max, unit] = [record.f64(), record.f64(), record.f64()]
  // from one tick between the labels to the next
  record.skip(8)
  const crossing = record.f64()
  const flags = record.u16()
  const fromStored = (stored: number) => (flags & valueFlag.logarithmic ? 10 ** stored : stored)
  return { min: fromStored(min), max: fromStored(max), unit, crossing: fromStored(crossing), flags }
}

/** Where another axis crosses the one with these records. */
function readCrossing(records: readonly ChartRecord[] | undefined): XmlElement | undefined {
  const categories = findFirst(records, ChartRecordType.categoryRange)
  if (categories) {
    const { crossing, flags } = readCategoryRange(categories)
    const isAtEnd = (flags & categoryFlag.crossedAtEnd) !== 0
    return isAtEnd ? value('c:crosses', 'max') : value('c:crossesAt', crossing)
  }
  const values = findFirst(records, ChartRecordType.valueRange)
  if (!values) return undefined
  const { crossing, flags } = readValueRange(values)
  if (flags & valueFlag.crossedAtEnd) return value('c:crosses', 'max')
  const isAutomatic = (flags & valueFlag.autoCrossing) !== 0 || !Number.isFinite(crossing)
  return isAutomatic ? undefined : value('c:crossesAt', crossing)
}

/** `c:scaling` and `c:majorUnit` */
function valueScaling(range: ChartRecord | undefined): (XmlElement | undefined)[] {
  if (!range) return [scaling(false)]
  const { min, max, unit, flags } = readValueRange(range)
  const own = (name: string, bit: number, stored: number) =>
    flags & bit || !Number.isFinite(stored) ? undefined : value(name, stored)
  return [
    scaling((flags & valueFlag.reversed) !== 0, [
      flags & valueFlag.logarithmic ? value('c:logBase', 10) : undefined,
      own('c:min', valueFlag.autoMin, min),
      own('c:max', valueFlag.autoMax, max),
    ]),
    own('c:majorUnit', valueFlag.autoUnit, unit),
  ]
}

function scaling(
  isReversed: boolean,
  limits: readonly (XmlElement | undefined)[] = [],
): XmlElement {
  return makeElement('c:scaling', {}, [
    value('c:orientation', isReversed ? 'maxMin' : 'minMax'),
    ...limits,
  ])
}
