import { makeElement, value } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { type ChartRecord, ChartRecordType, findAll } from './chart-records.ts'
import { frameElement, lineElement } from './look.ts'

/** By the number that a record of lines has for them. Those with the number 3 lead to labels, and aren't written. */
const kinds: readonly (string | undefined)[] = ['c:dropLines', 'c:hiLowLines', 'c:serLines']

/** The lines and boxes that a group has between the values of its series, as charts of share prices do. */
export function linesBetween(
  records: readonly ChartRecord[],
  globals: WorkbookGlobals,
): XmlElement[] {
  const lines = records.flatMap(({ type, open }, at) => {
    const kind = type === ChartRecordType.linesBetween ? kinds[open().u16()] : undefined
    if (!kind) return []
    // The record behind the lines says how they look.
    const look = records[at + 1]
    const line = look?.type === ChartRecordType.line ? look : undefined
    return makeElement(kind, {}, [makeElement('c:spPr', {}, [lineElement(line, '000000')])])
  })
  const [up, down] = findAll(records, ChartRecordType.boxes)
  if (!up || !down) return lines
  const boxes = makeElement('c:upDownBars', {}, [
    value('c:gapWidth', up.open().u16()),
    makeElement('c:upBars', {}, [frameElement(up, globals)]),
    makeElement('c:downBars', {}, [
      frameElement(down, globals, { fill: '000000', line: '000000' }),
    ]),
  ])
  return [...lines, boxes]
}
