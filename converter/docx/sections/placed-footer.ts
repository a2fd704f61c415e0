import type { NodeJson } from '../../document-json.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import { childElement, descendant, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { readPx } from '../property-values.ts'

/** A footer that consists of a table with a place of its own on the page. */
export interface PlacedFooter {
  readonly table: NodeJson
  /** px from the table's lower end to the paper's */
  readonly distance: number
}

/** Undefined for a footer that stands where those of its section do. `content` is what was read of it. */
export function placedFooter(
  footer: XmlElement,
  content: readonly NodeJson[],
  { page, paragraphs }: DocxSource,
): PlacedFooter | undefined {
  const top = topOnPage(childElement(footer, 'w:tbl'))
  const [table, ...others] = content.filter(
    block => block.type === 'table' || block.content?.length,
  )
  if (top === undefined || table?.type !== 'table' || others.length > 0) return undefined
  const height = blocksHeight([table], page.contentWidth, paragraphs.usual)
  return { table, distance: page.height - top - height }
}

/** px from the paper's upper edge, for a table that counts from there */
function topOnPage(table: XmlElement | undefined): number | undefined {
  const place = table && descendant(table, 'w:tblPr', 'w:tblpPr')?.attributes
  const isOnPage = place?.['w:vertAnchor'] === 'page' && !place['w:tblpYSpec']
  return isOnPage ? readPx(place['w:tblpY']) : undefined
}
