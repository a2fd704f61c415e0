import type { RecordReader } from '../record-reader.ts'
import { type ChartRecord, ChartRecordType, findAll, findFirst } from './chart-records.ts'

/** What a text of the chart belongs to, by number */
export const textTarget = { chart: 1, valueAxis: 2, categoryAxis: 3, series: 4 } as const

/** What a text shows of a point, whether the program writes it by itself, and whether it was removed */
export const textFlag = {
  value: 0x04,
  automatic: 0x10,
  deleted: 0x40,
  nameAndPercent: 0x0800,
  percent: 0x1000,
  size: 0x2000,
  name: 0x4000,
} as const

/** Reads on from the flags of a text: its place, its colour and more stand before them. */
export function openAtFlags(text: ChartRecord): RecordReader {
  const record = text.open()
  record.skip(24)
  return record
}

/** The text of the chart, or of one pair of axes, that belongs to this `textTarget`. */
export const findText = (
  records: readonly ChartRecord[],
  target: number,
): ChartRecord | undefined =>
  findAll(records, ChartRecordType.text).find(
    ({ children }) => findFirst(children, ChartRecordType.textTarget)?.open().u16() === target,
  )
