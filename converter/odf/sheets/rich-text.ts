import { escapeXml } from '#common/markup/escape-xml.ts'
import { escapeCharacters } from '../../xlsx/cells/escaped-characters.ts'
import { elements, isElement, type XmlElement } from '../../xml/xml-element.ts'
import { styledRuns } from '../plain-text.ts'
import type { CellFonts } from './cell-fonts.ts'

/** More parts of a cell's text than anybody sees. Copying it would take seconds with all of them. */
const mostRuns = 1000

/** Writes the text of a cell (`<is>`) whose parts have fonts of their own. Undefined for all other cells. */
export function richTextXml(
  cell: XmlElement,
  style: string | undefined,
  fonts: CellFonts,
): string | undefined {
  const hasSpans = elements(cell).some(text => text.children.some(isElement))
  const runs = hasSpans ? styledRuns(cell, mostRuns) : []
  if (!runs.some(({ styles }) => styles.length > 0)) return undefined
  const looks = new Map<string, string>()
  const written = runs.map(({ text, styles }) => {
    const key = styles.join('\n')
    const look =
      looks.get(key) ?? writeLook(styles.length > 0 ? fonts.writeRun(style, styles) : undefined)
    looks.set(key, look)
    return `<r>${look}<t xml:space="preserve">${escapeXml(escapeCharacters(text))}</t></r>`
  })
  return `<is>${written.join('')}</is>`
}

/** Writes `<rPr>`, in which elements have no prefix. */
function writeLook(font: XmlElement | undefined): string {
  const look = (font ? elements(font) : []).map(({ name, attributes: { val, rgb } }) => {
    const value = val === undefined ? '' : ` val="${escapeXml(val)}"`
    return `<${name.slice('s:'.length)}${value}${rgb === undefined ? '' : ` rgb="${escapeXml(rgb)}"`}/>`
  })
  return look.length > 0 ? `<rPr>${look.join('')}</rPr>` : ''
}
