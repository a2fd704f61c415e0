import { plainGround } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { coveredCell, repeated } from '../table-parts.ts'
import { cellLook, groundOf } from './cell-look.ts'
import { lookOfCell, withoutLeftLine } from './sub-table.ts'

/** What the rows of a table share */
export interface RowSource {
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
  readonly writeCell: (cell: XmlElement) => readonly XmlElement[]
}

/** A cell that reaches over rows, as the rows below it see it. */
interface Span {
  /** of its cell, which the covered ones mostly don't repeat */
  readonly style: string | undefined
  rowsLeft: number
  readonly columns: number
}

/** Has to be called for each row in order, as it notes in `table.spans` which cells go on below. */
export function makeRow(row: XmlElement, table: RowSource): XmlElement {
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
  { widths, styles, writeCell, ground, isSubTable }: RowSource,
): XmlElement {
  const whole = lookOfCell(cell, styles)
  const look = isSubTable && column === 0 ? withoutLeftLine(whole) : whole
  const width = widths.slice(column, column + columns).reduce((sum, one) => sum + one, 0)
  const content = writeCell(cell)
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
