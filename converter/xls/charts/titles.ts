import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { readColor } from '../colors.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import type { ChartRecord } from './chart-records.ts'
import { textLook, textProperties } from './look.ts'
import { readStoredText } from './series.ts'
import { findText, openAtFlags, textFlag, textTarget } from './text-records.ts'

/** The title with this `textTarget`. Undefined without words. */
export function titleElement(
  records: readonly ChartRecord[],
  target: number,
  globals: WorkbookGlobals,
): XmlElement | undefined {
  const title = findText(records, target)
  const words = title && readStoredText(title.children)
  if (!words) return undefined
  const paragraphs = words
    .split('\n')
    .map(line =>
      makeElement('a:p', {}, [
        makeElement('a:r', {}, [
          lookOfText('a:rPr', title, globals),
          makeElement('a:t', {}, [line]),
        ]),
      ]),
    )
  // A title that isn't level is turned as titles of its axis usually are.
  const room = makeElement('a:bodyPr', { rot: isLevel(title) ? 0 : undefined })
  return makeElement('c:title', {}, [
    makeElement('c:tx', {}, [makeElement('c:rich', {}, [room, ...paragraphs])]),
  ])
}

/** For a chart of one series, which is titled like that. Undefined where somebody has removed the title. */
export function automaticTitle(
  records: readonly ChartRecord[],
  globals: WorkbookGlobals,
): XmlElement | undefined {
  const title = findText(records, textTarget.chart)
  if (!title || openAtFlags(title).u16() & textFlag.deleted) return undefined
  const look = lookOfText('a:defRPr', title, globals) ?? makeElement('a:defRPr', { sz: 1000, b: 0 })
  return makeElement('c:title', {}, [textProperties(look)])
}

/** `name` is that of the element. */
export function lookOfText(
  name: string,
  text: ChartRecord,
  globals: WorkbookGlobals,
): XmlElement | undefined {
  const record = text.open()
  // where it stands, and its ground
  record.skip(4)
  return textLook(name, text.children, readColor(record), globals)
}

/** Whether the file says that a text isn't turned. Older programs don't store it, and their texts may be. */
function isLevel(text: ChartRecord): boolean {
  const record = openAtFlags(text)
  if (record.leftInPart < 8) return false
  // the flags, a colour, and more flags
  record.skip(6)
  return record.u16() === 0
}
