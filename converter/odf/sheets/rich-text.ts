import { escapeXml } from '#common/escape-xml.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { styledRuns } from '../plain-text.ts'
import type { CellFormats } from './cell-formats.ts'

/** The text of a cell whose parts have fonts of their own; undefined for all others. */
export function richTextXml(
  cell: XmlElement,
  style: string | undefined,
  formats: CellFormats,
): string | undefined {
  const hasSpans = elements(cell).some(text => elements(text).length > 0)
  const runs = hasSpans ? styledRuns(cell) : []
  if (!runs.some(({ styles }) => styles.length > 0)) return undefined
  const written = runs.map(({ text, styles }) => {
    const font = styles.length > 0 ? elements(formats.fontOfRun(style, styles)) : []
    const look = font.map(({ name, attributes: { val, rgb } }) => {
      const value = val === undefined ? '' : ` val="${escapeXml(val)}"`
      return `<${name.slice(2)}${value}${rgb === undefined ? '' : ` rgb="${escapeXml(rgb)}"`}/>`
    })
    const properties = look.length > 0 ? `<rPr>${look.join('')}</rPr>` : ''
    return `<r>${properties}<t xml:space="preserve">${escapeXml(text)}</t></r>`
  })
  return `<is>${written.join('')}</is>`
}
