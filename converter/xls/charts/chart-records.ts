import type { RecordReader } from '../record-reader.ts'
import type { StoredRecord } from '../records.ts'

/** The kinds of records that charts have of their own, by the numbers that files have for them. */
export const ChartRecordType = {
  chart: 0x1002,
  series: 0x1003,
  pointFormat: 0x1006,
  line: 0x1007,
  marker: 0x1009,
  area: 0x100a,
  slice: 0x100b,
  labels: 0x100c,
  seriesText: 0x100d,
  group: 0x1014,
  legend: 0x1015,
  bars: 0x1017,
  lines: 0x1018,
  pie: 0x1019,
  areas: 0x101a,
  scatter: 0x101b,
  linesBetween: 0x101c,
  axis: 0x101d,
  tick: 0x101e,
  valueRange: 0x101f,
  categoryRange: 0x1020,
  axisLine: 0x1021,
  text: 0x1025,
  font: 0x1026,
  textTarget: 0x1027,
  frame: 0x1032,
  begin: 0x1033,
  end: 0x1034,
  boxes: 0x103d,
  radar: 0x103e,
  surface: 0x103f,
  filledRadar: 0x1040,
  axes: 0x1041,
  settings: 0x1044,
  groupOfSeries: 0x1045,
  parentSeries: 0x104a,
  trend: 0x104b,
  axisFormat: 0x104e,
  source: 0x1051,
  errors: 0x105b,
  smoothing: 0x105d,
  partedPie: 0x1061,
  dates: 0x1062,
  cacheKind: 0x1065,
  exactFill: 0x1066,
} as const

/** How many units the width of a chart has, and its height: places in it are stored in these. */
export const chartUnits = 4000

/** A record of a chart. Its children stand behind it, between a `begin` and an `end`. */
export interface ChartRecord {
  readonly type: number
  readonly children: readonly ChartRecord[]
  open(): RecordReader
}

/** A record while the chart is read, when more children may come. */
interface GrowingRecord extends ChartRecord {
  readonly children: GrowingRecord[]
}

export function readChartTree(records: Iterable<StoredRecord>): readonly ChartRecord[] {
  const root: GrowingRecord[] = []
  const open = [root]
  for (const record of records) {
    const siblings = open.at(-1)!
    if (record.type === ChartRecordType.begin) {
      open.push(siblings.at(-1)?.children ?? siblings)
    } else if (record.type === ChartRecordType.end) {
      if (open.length > 1) open.pop()
    } else siblings.push({ type: record.type, children: [], open: record.open })
  }
  return root
}

export function findFirst(
  records: readonly ChartRecord[] | undefined,
  type: number,
): ChartRecord | undefined {
  return records?.find(record => record.type === type)
}

export function findAll(
  records: readonly ChartRecord[] | undefined,
  type: number,
): readonly ChartRecord[] {
  return records?.filter(record => record.type === type) ?? []
}
