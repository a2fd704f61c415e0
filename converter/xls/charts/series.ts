import type { ReadingBudget } from '../../container/reading-budget.ts'
import { mostOwnLooks } from '../../drawing/chart/chart-limits.ts'
import { noFill } from '../../drawing/color/no-paint.ts'
import { solidFill } from '../../drawing/color/solid-fill.ts'
import { ptFromTwips } from '../../drawing/units.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { readColor } from '../colors.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { type ChartRecord, ChartRecordType, findAll, findFirst } from './chart-records.ts'
import { type ChartValues, type SeriesPart, seriesPart } from './chart-values.ts'
import { allPoints, labelsElement, listOwnLabels, type PointLabel } from './labels.ts'
import { areaElement, automaticFill, automaticLine, lineElement } from './look.ts'

export interface ChartSeries {
  /** Its place among all series of the chart. */
  readonly index: number
  readonly records: readonly ChartRecord[]
}

/** How a series is drawn, which its group decides. */
export interface SeriesGroup {
  /** such as "c:barChart" */
  readonly name: string
  /** whether its series are areas, though others of this kind are lines */
  readonly isFilled: boolean
  /** Each point has a colour of its own. */
  readonly isVaried: boolean
  /** the format of series that have none */
  readonly format: ChartRecord | undefined
}

interface SeriesSource {
  readonly globals: WorkbookGlobals
  readonly values: ChartValues
  /** what other records of the chart say of its labels */
  readonly labels: readonly PointLabel[]
  /** its trend lines and error bars */
  readonly trends: readonly XmlElement[]
  readonly budget: ReadingBudget
}

const lineKinds: ReadonlySet<string> = new Set(['c:lineChart', 'c:scatterChart', 'c:radarChart'])

const isLine = ({ name, isFilled }: SeriesGroup) => lineKinds.has(name) && !isFilled

/** Its points stand at two numbers, not above a category. */
export const isScattered = ({ name }: SeriesGroup): boolean =>
  name === 'c:scatterChart' || name === 'c:bubbleChart'

/** `c:ser` */
export function seriesElement(
  { index, records }: ChartSeries,
  group: SeriesGroup,
  source: SeriesSource,
): XmlElement {
  const { values } = source
  const formats = findAll(records, ChartRecordType.pointFormat)
  const whole = formats.find(({ open }) => open().u16() === allPoints)
  const find = (type: number) =>
    findFirst(whole?.children, type) ?? findFirst(group.format?.children, type)
  const sources = findAll(records, ChartRecordType.source)
  const refer = (name: string, part: SeriesPart) => values.reference(name, index, part, sources)
  const isScatter = isScattered(group)
  return makeElement('c:ser', {}, [
    value('c:idx', index),
    value('c:order', index),
    nameElement(records, sources, index, values),
    makeElement('c:spPr', {}, paintElements(index, group, find, source.globals)),
    explosionElement(find(ChartRecordType.slice)),
    isLine(group)
      ? markerElement(find(ChartRecordType.marker), automaticLine(index, source.globals))
      : undefined,
    ...pointElements(index, group, formats, source),
    labelsElement([...listOwnLabels(formats), ...source.labels], find(ChartRecordType.labels)),
    ...source.trends,
    refer(isScatter ? 'c:xVal' : 'c:cat', seriesPart.categories),
    refer(isScatter ? 'c:yVal' : 'c:val', seriesPart.values),
    group.name === 'c:bubbleChart' ? refer('c:bubbleSize', seriesPart.sizes) : undefined,
    value('c:smooth', (find(ChartRecordType.smoothing)?.open().u16() ?? 0) & 1),
  ])
}

function nameElement(
  records: readonly ChartRecord[],
  sources: readonly ChartRecord[],
  index: number,
  values: ChartValues,
): XmlElement | undefined {
  const text = readStoredText(records)
  const reference = values.reference('c:tx', index, seriesPart.name, sources)
  if (text === undefined) return reference
  return makeElement('c:tx', {}, [makeElement('c:v', {}, [text])])
}

/** What titles and names say, as it was when the file was saved. */
export function readStoredText(records: readonly ChartRecord[]): string | undefined {
  const record = findFirst(records, ChartRecordType.seriesText)?.open()
  // unused
  record?.skip(2)
  return record?.text(record.u8())
}

type FindRecord = (type: number) => ChartRecord | undefined

function paintElements(
  index: number,
  group: SeriesGroup,
  find: FindRecord,
  globals: WorkbookGlobals,
): XmlElement[] {
  const line = find(ChartRecordType.line)
  if (isLine(group)) return [lineElement(line, automaticLine(index, globals))]
  return [areaElement(find, globals, automaticFill(index, globals)), lineElement(line, '000000')]
}

/** How far a slice, or each of a pie, is pulled out. */
function explosionElement(slice: ChartRecord | undefined): XmlElement | undefined {
  const share = slice?.open().u16()
  return share ? value('c:explosion', share) : undefined
}

const symbols = [
  'none',
  'square',
  'diamond',
  'triangle',
  'x',
  'star',
  'dot',
  'dash',
  'circle',
  'plus',
]
/** pt; modern files have no smaller ones */
const leastMarker = 2

const markerFlag = { automatic: 1, hollow: 0x10, frameless: 0x20 } as const

/** `automatic` is the colour of marks that the program chooses. */
function markerElement(marker: ChartRecord | undefined, automatic: string): XmlElement {
  const record = marker?.open()
  const byItself = makeElement('c:marker', {}, [makeElement('c:spPr', {}, [solidFill(automatic)])])
  if (!record) return byItself
  const [line, fill] = [readColor(record), readColor(record)]
  const symbol = symbols[record.u16()] ?? 'circle'
  const flags = record.u16()
  if (flags & markerFlag.automatic) return byItself
  // the colours again, by number
  record.skip(4)
  const size = record.leftInPart >= 4 ? Math.round(ptFromTwips(record.u32())) : 0
  return makeElement('c:marker', {}, [
    value('c:symbol', symbol),
    size >= leastMarker ? value('c:size', size) : undefined,
    makeElement('c:spPr', {}, [
      flags & markerFlag.hollow ? noFill : solidFill(fill),
      makeElement('a:ln', {}, [flags & markerFlag.frameless ? noFill : solidFill(line)]),
    ]),
  ])
}

/** What a point with a colour of its own consists of */
const elementsOfPoint = 5

/** Points that differ from their series, such as the slices of a pie. */
function pointElements(
  series: number,
  group: SeriesGroup,
  formats: readonly ChartRecord[],
  { globals, values, budget }: SeriesSource,
): XmlElement[] {
  const own = new Map(formats.map(({ open, children }) => [open().u16(), children]))
  own.delete(allPoints)
  const stored = group.isVaried ? values.countPoints(seriesPart.values, series) : 0
  const count = Math.min(stored, mostOwnLooks)
  // A single value far down makes a series long, and each of hundreds in each chart may have one.
  if (budget.affordElements(count * elementsOfPoint)) {
    for (let point = 0; point < count; point++) if (!own.has(point)) own.set(point, [])
  }
  return [...own].slice(0, mostOwnLooks).flatMap(([point, records]) => {
    const find = (type: number) => findFirst(records, type)
    if (!find(ChartRecordType.area) && !group.isVaried) return []
    const automatic = automaticFill(group.isVaried ? point : series, globals)
    return makeElement('c:dPt', {}, [
      value('c:idx', point),
      explosionElement(find(ChartRecordType.slice)),
      makeElement('c:spPr', {}, [areaElement(find, globals, automatic)]),
    ])
  })
}
