import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { readColor, readLineWidth, readPt, twipsFromPt } from './lengths.ts'
import type { Properties } from './properties.ts'
import { sideOf } from './side-of.ts'

const lineStyles: ReadonlyMap<string, string> = new Map([
  ['solid', 'single'],
  ['double', 'double'],
  ['dotted', 'dotted'],
  ['dashed', 'dashed'],
])

/** In 1/20 pt: lines beside a text take room from its width in OpenDocument, but from the margins in modern files. */
export function roomOfLine(properties: Properties, side: string): number {
  const width = readLineWidth(sideOf(properties, 'fo:border', side) ?? 'none')
  if (!width) return 0
  return twipsFromPt(width + (readPt(sideOf(properties, 'fo:padding', side)) ?? 0))
}

/** pt; the two lines of thinner ones are seen as one */
const leastDouble = 1

/** pt of the gap in a double line. The lines around it are drawn thicker where it is wider, and the file's are thin. */
const widestGap = 1.5

/** In pt, the room between two lines that are thinner than it: "0.02cm 0.09cm 0.02cm". 0 for others. */
function readWideGap(properties: Properties, side: string): number {
  const widths = sideOf(properties, 'style:border-line-width', side) ?? ''
  const [inner = 0, gap = 0, outer = 0] = widths.split(/\s+/).map(part => readPt(part) ?? 0)
  return gap > inner + outer ? Math.min(gap, widestGap) : 0
}

/** Lines of paragraphs and cells: "0.5pt solid #000000" for all sides or each. */
export function makeBorders(properties: Properties): XmlElement[] {
  return ['top', 'left', 'bottom', 'right'].flatMap(side => {
    const text = sideOf(properties, 'fo:border', side) ?? 'none'
    const parts = text.split(/\s+/)
    const width = readLineWidth(text)
    if (!width) return []
    const named = parts.map(part => lineStyles.get(part)).find(Boolean) ?? 'single'
    const style = named === 'double' && width < leastDouble ? 'single' : named
    const gap = style === 'double' ? readWideGap(properties, side) : 0
    const color = parts.map(readColor).find(Boolean)
    const space = readPt(sideOf(properties, 'fo:padding', side))
    return makeElement(`w:${side}`, {
      // In this style, `w:sz` is the width of the gap.
      'w:val': gap ? 'thinThickLargeGap' : style,
      // In eighths of a pt. One of two lines is as wide as the room between them, unless that is named.
      'w:sz': Math.max(1, Math.round(gap ? gap * 8 : (width * 8) / (style === 'double' ? 3 : 1))),
      'w:color': color ?? 'auto',
      'w:space': Math.round(space ?? 0),
    })
  })
}
