import { tableAlignment, wholeTableWidth } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { runsLeft } from '../runs-left.ts'
import { listTableParts } from '../table-parts.ts'
import { groundOf } from './cell-look.ts'
import { noSection, type SectionLook } from './section-look.ts'
import { isSubTable } from './sub-table.ts'
import { makeRow, type RowSource } from './table-row.ts'
import { readWidths, type TableWidths } from './table-widths.ts'

interface TextAroundTable {
  /** Writes what stands in a cell. */
  writeCell(cell: XmlElement): readonly XmlElement[]
  readonly section?: SectionLook
  /** Is called before the cells of each row that the author saw at the top of a page. */
  beginPage?(): void
}

export function writeTable(
  table: XmlElement,
  styles: OdfStyles,
  { writeCell, section = noSection, beginPage }: TextAroundTable,
): XmlElement {
  const look = styles.propertiesOf('table', table.attributes['table:style-name'])
  const columns = readWidths(table, look, styles, section)
  const headings = childrenNamed(table, 'table:table-header-rows')
    // Headings that are longer than a page aren't repeated on the next one.
    .filter(part => childrenNamed(part, 'text:soft-page-break').length === 0)
    .flatMap(part => listTableParts(part, 'table:table-row'))
  const source: RowSource = {
    widths: columns.isOpen ? [] : columns.widths,
    spans: new Map(),
    styles,
    writeCell,
    ground: groundOf(look) ?? section.ground,
    headings: new Set(headings),
    isSubTable: isSubTable(table),
  }
  const starts = new Set(findPageStarts(table))
  return makeElement('w:tbl', {}, [
    makeTableProperties(look, columns, section),
    makeElement(
      'w:tblGrid',
      {},
      columns.widths.map(width => makeElement('w:gridCol', { 'w:w': width })),
    ),
    ...listTableParts(table, 'table:table-row').map(row => {
      // Equal rows are one element, which comes several times: only the first of them begins the page.
      if (starts.delete(row)) beginPage?.()
      return makeRow(row, source)
    }),
  ])
}

const rowParts = /^table:table-(?:rows|header-rows|row-group)$/

/** The rows that their author saw at the top of a page. */
function findPageStarts(parent: XmlElement): XmlElement[] {
  const parts = elements(parent)
  return parts.flatMap((part, index) => {
    if (rowParts.test(part.name)) return findPageStarts(part)
    const begins = parts[index - 1]?.name === 'text:soft-page-break'
    return begins && part.name === 'table:table-row' ? [part] : []
  })
}

function makeTableProperties(
  look: Properties,
  { share, isOpen }: TableWidths,
  section: SectionLook,
): XmlElement {
  const isLeftward = runsLeft(look)
  const align = look.get('table:align')
  const start = isLeftward && align !== 'left' ? 'right' : 'left'
  const own = readTwips(look.get(`fo:margin-${start}`)) ?? 0
  // A table with a share of the page's width would end beyond the margin if it began at that of its section.
  const indent = share === undefined ? own + section[start] : own
  return makeElement('w:tblPr', {}, [
    isOpen ? undefined : makeElement('w:tblLayout', { 'w:type': 'fixed' }),
    share === undefined
      ? undefined
      : makeElement('w:tblW', { 'w:type': 'pct', 'w:w': Math.round(share * wholeTableWidth) }),
    isLeftward ? makeElement('w:bidiVisual') : undefined,
    tableAlignment(align, isLeftward, indent) ??
      makeElement('w:tblInd', { 'w:w': indent, 'w:type': 'dxa' }),
    // Its border is lined up with the text around it; each cell says how far its own text stands off.
    makeElement('w:tblCellMar', {}, [
      makeElement('w:left', { 'w:w': 0, 'w:type': 'dxa' }),
      makeElement('w:right', { 'w:w': 0, 'w:type': 'dxa' }),
    ]),
  ])
}
