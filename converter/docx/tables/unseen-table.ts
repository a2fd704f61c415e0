import { descendant, elements, ownText, type XmlElement } from '../../xml/xml-element.ts'

/** What may stand in a table of which nothing is seen. */
const unseen = new Set([
  'w:tblPr',
  'w:tblPrEx',
  'w:tblGrid',
  'w:tr',
  'w:trPr',
  'w:tc',
  'w:tcPr',
  'w:p',
  'w:pPr',
  'w:r',
  'w:rPr',
  'w:t',
  'w:bookmarkStart',
  'w:bookmarkEnd',
])
/** Formats of tables, cells, paragraphs and letters that are seen without any text */
const looks = new Set([
  'w:tblStyle',
  'w:tblBorders',
  'w:tcBorders',
  'w:shd',
  'w:pBdr',
  'w:numPr',
  'w:u',
  'w:strike',
  'w:dstrike',
  'w:highlight',
  'w:bdr',
])

/**
 * Whether a table only keeps the text beside it off. Such a one stands outside of the text, whose paragraphs follow each
 * other as if it weren't there.
 */
export function isUnseenAside(table: XmlElement): boolean {
  return descendant(table, 'w:tblPr', 'w:tblpPr') !== undefined && isUnseen(table)
}

function isUnseen(parent: XmlElement): boolean {
  if (parent.name === 'w:t') return ownText(parent).trim() === ''
  const isFormat = parent.name.endsWith('Pr') || parent.name === 'w:tblPrEx'
  return elements(parent).every(child => {
    if (isFormat) return !looks.has(child.name)
    return unseen.has(child.name) && (child.name === 'w:tblGrid' || isUnseen(child))
  })
}
