import { plainGround, tableAlignment, wholeTableWidth } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../lengths.ts'
import { noProperties, type OdfStyles, type Properties } from '../odf-styles.ts'
import { runsLeft } from '../runs-left.ts'
import { coveredCell, listTableParts, repeated } from '../table-parts.ts'
import { cellLook, groundOf } from './cell-look.ts'
import { noSection, type SectionLook } from './section-look.ts'
import { readWidths, type TableWidths } from './table-widths.ts'

/** A cell that reaches over rows, as the rows below it see it. */
interface Span {
  /** of its cell, which the covered ones mostly don't repeat */
  readonly style: string | undefined
  rowsLeft: number
  readonly columns: number
}

/** `beginPage` is called before the cells of each row that the author saw at the top of a page. */
export function writeTable(
  table: XmlElement,
  styles: OdfStyles,
  writeContent: (cell: XmlElement) => readonly XmlElement[],
  section = noSection,
  beginPage = () => {},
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
    writeContent,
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
      if (starts.delete(row)) beginPage()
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

interface RowSource {
  /** what cells have behind them, unless they say something else */
  readonly ground: string | undefined
  readonly widths: readonly number[]
  /** The table only parts a cell, which has the line at its left side. */
  readonly isSubTable: boolean
  /** the rows that are repeated on each page */
  readonly headings: ReadonlySet<XmlElement>
  /** the cells above that reach into the next row, by the column that they begin in */
  readonly spans: Map<number, Span>
  readonly styles: OdfStyles
  readonly writeContent: (cell: XmlElement) => readonly XmlElement[]
}

function makeRow(row: XmlElement, table: RowSource): XmlElement {
  const look = table.styles.propertiesOf('table-row', row.attributes['table:style-name'])
  const fixed = readTwips(look.get('style:row-height'))
  const height = fixed ?? readTwips(look.get('style:min-row-height'))
  const rule = fixed === undefined ? 'atLeast' : 'exact'
  return makeElement('w:tr', {}, [
    makeElement('w:trPr', {}, [
      height ? makeElement('w:trHeight', { 'w:val': height, 'w:hRule': rule }) : undefined,
      look.get('fo:keep-together') === 'always' ? makeElement('w:cantSplit') : undefined,
      table.headings.has(row) ? makeElement('w:tblHeader') : undefined,
    ]),
    ...makeCells(row, { ...table, ground: groundOf(look) ?? table.ground }),
  ])
}

/** Follows the cells above that reach into the row, and notes those that go on below it. */
function makeCells(row: XmlElement, source: RowSource): XmlElement[] {
  const { spans } = source
  const cells: XmlElement[] = []
  const all = elements(row).flatMap(repeated)
  let next = 0
  // Some programs leave out the cells that another one covers.
  const skipCovered = (count: number) => {
    for (let skipped = 0; skipped < count && all[next]?.name === coveredCell; skipped++) next++
  }
  for (let column = 0; next < all.length; ) {
    const cell = all[next++]!
    const span = spans.get(column)
    if (span && cell.name === coveredCell) {
      cells.push(
        makeCell(
          withStyle(cell, span.style),
          { column, columns: span.columns, merge: 'continue' },
          source,
        ),
      )
      if (--span.rowsLeft === 0) spans.delete(column)
      column += span.columns
      skipCovered(span.columns - 1)
      continue
    }
    const { attributes } = cell
    const columns = Math.max(1, Number(attributes['table:number-columns-spanned']) || 1)
    const rows = Number(attributes['table:number-rows-spanned']) || 1
    const style = attributes['table:style-name']
    if (rows > 1) spans.set(column, { style, rowsLeft: rows - 1, columns })
    cells.push(makeCell(cell, { column, columns, merge: rows > 1 ? 'restart' : undefined }, source))
    column += columns
    skipCovered(columns - 1)
  }
  return cells
}

function withStyle(cell: XmlElement, style: string | undefined): XmlElement {
  if (!style || cell.attributes['table:style-name']) return cell
  return { ...cell, attributes: { ...cell.attributes, 'table:style-name': style } }
}

interface CellPlace {
  readonly column: number
  /** how many it covers */
  readonly columns: number
  /** whether it begins or continues a cell that reaches over several rows */
  readonly merge: 'restart' | 'continue' | undefined
}

function makeCell(
  cell: XmlElement,
  { column, columns, merge }: CellPlace,
  { widths, styles, writeContent, ground, isSubTable }: RowSource,
): XmlElement {
  const whole = lookOfCell(cell, styles)
  const look = isSubTable && column === 0 ? withoutLeftLine(whole) : whole
  const width = widths.slice(column, column + columns).reduce((sum, one) => sum + one, 0)
  const content = writeContent(cell)
  return makeElement('w:tc', {}, [
    makeElement('w:tcPr', {}, [
      makeElement('w:tcW', { 'w:w': width, 'w:type': 'dxa' }),
      columns > 1 ? makeElement('w:gridSpan', { 'w:val': columns }) : undefined,
      merge ? makeElement('w:vMerge', { 'w:val': merge }) : undefined,
      ...cellLook(look),
      ground && !groundOf(look) ? plainGround(ground) : undefined,
    ]),
    ...(content.length > 0 ? content : [makeElement('w:p')]),
  ])
}

/** Whether a table in a cell only parts the cell into rows and columns. */
const isSubTable = ({ attributes }: XmlElement) => attributes['table:is-sub-table'] === 'true'

/** A cell that is parted by a table in it has no look, apart from the line at its left, which is that of its first part. */
function lookOfCell(cell: XmlElement, styles: OdfStyles): Properties {
  const [parts] = elements(cell)
  if (!parts || !isSubTable(parts)) {
    return styles.propertiesOf('table-cell', cell.attributes['table:style-name'])
  }
  const first = listTableParts(parts, 'table:table-row').flatMap(row => elements(row))[0]
  const look = styles.propertiesOf('table-cell', first?.attributes['table:style-name'])
  const line = look.get('fo:border-left') ?? look.get('fo:border')
  return line === undefined ? noProperties : new Map([['fo:border-left', line]])
}

const withoutLine = new WeakMap<Properties, Properties>()

function withoutLeftLine(look: Properties): Properties {
  const changed = withoutLine.get(look) ?? new Map([...look, ['fo:border-left', 'none']])
  withoutLine.set(look, changed)
  return changed
}
