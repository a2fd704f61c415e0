import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { descendant } from '../../xml/xml-element.ts'
import { end, makeWorkbook, record, start, u16, u32 } from '../testing/build-xls.ts'
import { readGlobals } from '../workbook-globals.ts'
import { makeChartPart } from './chart-part.ts'
import { ChartRecordType } from './chart-records.ts'

const block = (type: number, ...children: readonly number[][]) => [
  ...record(type),
  ...record(ChartRecordType.begin),
  ...children.flat(),
  ...record(ChartRecordType.end),
]

const [byItself, own] = [1, 0]
const solid = 1

it.each([
  ['that the file gives', own, '123456'],
  ['that the program chose', byItself, 'c0c0c0'],
])('stands the series on the ground %s', (_, choice, color) => {
  const area = record(
    ChartRecordType.area,
    ...[0x12, 0x34, 0x56, 0, ...u32(0), ...u16(solid), ...u16(choice)],
  )
  const frame = block(ChartRecordType.frame, area)
  const chart = block(ChartRecordType.chart, block(ChartRecordType.axes, frame))
  const bytes = Uint8Array.from([...start(0x20), ...chart, ...end])
  const budget = new ReadingBudget()
  const space = makeChartPart(bytes, 0, readGlobals(makeWorkbook([]), budget), budget)
  const ground = descendant(space, 'c:chart', 'c:plotArea', 'c:spPr', 'a:solidFill', 'a:srgbClr')
  expect(ground?.attributes.val).toBe(color)
})
