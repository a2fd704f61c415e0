import { makeElement, value } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { colorOf } from '../colors.ts'
import type { RecordReader } from '../record-reader.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { categoryScaling, readCrossing, valueScaling } from './axis-scales.ts'
import { type ChartRecord, ChartRecordType, findFirst } from './chart-records.ts'
import type { ChartValues } from './chart-values.ts'
import { readDates } from './date-axis.ts'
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
