import { makeElement, value } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { type ChartRecord, ChartRecordType, findFirst } from './chart-records.ts'
import { layoutElement } from './layout.ts'
import { frameElement, textProperties, usualFrameElement } from './look.ts'
import { lookOfText } from './titles.ts'

/** The sides that a legend stands at, by their numbers */
const legendSides = ['b', 'tr', 't', 'r', 'l']
/** a flag */
const automaticPlace = 0x01

/**
 * Beside a plot area that somebody has placed, the legend stays where it was when the file was stored. Programs that
 * don't say where that is store a legend without a size.
 */
export function legendElement(
  { open, children }: ChartRecord,
  isPlotPlaced: boolean,
  globals: WorkbookGlobals,
): XmlElement {
  const record = open()
  // its left and top
  record.skip(8)
  const width = record.u32()
  // its height
  record.skip(4)
  const side = record.u8()
  // unused
  record.skip(1)
  const isAutomatic = (record.u16() & automaticPlace) !== 0
  const isPlaced = !isAutomatic || (isPlotPlaced && width > 0)
  const text = findFirst(children, ChartRecordType.text)
  const frame = findFirst(children, ChartRecordType.frame)
  return makeElement('c:legend', {}, [
    value('c:legendPos', legendSides[side] ?? 'r'),
    isPlaced ? layoutElement(open()) : undefined,
    frame ? frameElement(frame, globals) : usualFrameElement(),
    textProperties(text && lookOfText('a:defRPr', text, globals)),
  ])
}
