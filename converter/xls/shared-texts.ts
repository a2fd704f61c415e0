/*
 * Writes the workbook's table of shared texts, one item for each text and in the same order. A
 * text without runs becomes a single element; others are cut where their font changes.
 */
import { escapeCharacters } from '../xlsx/cells/escaped-characters.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { FontedText } from './record-reader.ts'
import { listFontParts } from './styles-part.ts'
import type { WorkbookGlobals } from './workbook-globals.ts'

export function makeTexts(globals: WorkbookGlobals): XmlElement {
  const items = globals.texts.map(text => makeElement('s:si', {}, listRuns(text, globals)))
  return makeElement('s:sst', {}, items)
}

/** Characters before the first run have the font of their cell: -1 stands for none of their own. */
function listRuns({ text, runs }: FontedText, { fonts }: WorkbookGlobals): XmlElement[] {
  if (runs.length === 0) return [makeElement('s:t', {}, [escapeCharacters(text)])]
  // With a first run at 4, characters 0 to 3 become a run of their own.
  const starts = runs[0]![0] > 0 ? [[0, -1] as const, ...runs] : runs
  return starts.map(([from, font], index) => {
    // The last run has no successor, so its end is undefined and the slice goes to the end of the
    // text.
    const part = text.slice(from, starts[index + 1]?.[0])
    const content = makeElement('s:t', {}, [escapeCharacters(part)])
    const look = fonts[font]
    const properties = look && makeElement('s:rPr', {}, listFontParts(look, 's:rFont'))
    return makeElement('s:r', {}, [properties, content])
  })
}
