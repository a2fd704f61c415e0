import { makeElement, value } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { type ChartRecord, ChartRecordType, findFirst } from './chart-records.ts'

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

export function categoryScaling(
  range: ChartRecord | undefined,
  limits?: readonly (XmlElement | undefined)[],
): XmlElement {
  const flags = range ? readCategoryRange(range).flags : 0
  return scaling((flags & categoryFlag.reversed) !== 0, limits)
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

/** The record itself has the exponents of logarithmic axes. Nothing reads their `unit`: each power has a label. */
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
export function readCrossing(records: readonly ChartRecord[] | undefined): XmlElement | undefined {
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
export function valueScaling(range: ChartRecord | undefined): (XmlElement | undefined)[] {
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
