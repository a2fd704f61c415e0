import type { BinaryView } from '../container/binary-view.ts'
import { property } from '../docx/embedded/word-elements.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'

const separateSpaces = makeElement('w:compat', {}, [
  makeElement('w:doNotUseHTMLParagraphAutoSpacing'),
])

/** Programs before 2000 don't know the second half of the table, and add up the spaces between paragraphs. */
export function readSettings(table: BinaryView): XmlElement {
  const hasTwoPages = table.length > 0 && (table.u8(0) & 1) !== 0
  const tabStep = table.length >= 12 ? table.u16(10) : 720
  const joinsSpaces = table.length >= 516 && (table.u32(512) & 4) === 0
  return makeElement('w:settings', {}, [
    property('w:defaultTabStop', tabStep),
    ...(hasTwoPages ? [makeElement('w:evenAndOddHeaders')] : []),
    ...(joinsSpaces ? [] : [separateSpaces]),
  ])
}
