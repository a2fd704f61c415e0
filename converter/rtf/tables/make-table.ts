import type { ReadingBudget } from '../../container/reading-budget.ts'
import { mostColumns } from '../../docx/text-limits.ts'
import { property, tableAlignment } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { makeBorder } from '../text/border.ts'
import { makeGround } from '../text/ground.ts'
import type { Padding } from './padding-words.ts'
import type { CellFormat, RowFormat } from './row-format.ts'

export interface TableRow {
  readonly format: RowFormat
  /** The paragraphs and tables of each cell. */
  readonly cells: readonly (readonly XmlElement[])[]
}

type Colors = readonly (string | undefined)[]

/** 1/20 pt of a cell of which the file doesn't say where it ends */
const usualWidth = 1440
/** What a table consists of beside its cells, roughly */
const elementsOfTable = 40
/** The same for a cell without text. A file may describe thousands of these in few words. */
const elementsOfCell = 20

interface PlacedCell {
  readonly left: number
  readonly right: number
  readonly format: CellFormat | undefined
  readonly content: readonly XmlElement[]
}

/** The ends of all cells together are the columns of the table. `isNested` tells of one in a cell. */
export function makeTable(
  rows: readonly TableRow[],
  isNested: boolean,
  colors: Colors,
  budget: ReadingBudget,
): XmlElement {
  budget.addElements(elementsOfTable)
  const placed = rows.map(placeCells)
  const edges = [...new Set(placed.flat().flatMap(({ left, right }) => [left, right]))]
  edges.sort((one, other) => one - other)
  const columns = new Map(edges.map((edge, index) => [edge, index]))
  const first = rows[0]!.format
  const widths = edges.slice(1).map((edge, index) => edge - edges[index]!)
  const { padding } = first
  // The indent leads to the text of the first column; only that of a table in a cell leads to its border.
  const indent = (edges[0] ?? 0) + (isNested ? 0 : padding.left)
  return makeElement('w:tbl', {}, [
    makeElement('w:tblPr', {}, [
      makeElement('w:tblLayout', { 'w:type': 'fixed' }),
      makeElement('w:tblInd', { 'w:w': indent, 'w:type': 'dxa' }),
      tableAlignment(first.side, first.isRightToLeft, edges[0]),
      first.isRightToLeft ? makeElement('w:bidiVisual') : undefined,
      makeElement('w:tblCellMar', {}, makeMargins(padding)),
    ]),
    makeElement(
      'w:tblGrid',
      {},
      widths.map(width => makeElement('w:gridCol', { 'w:w': width })),
    ),
    ...placed.map((cells, index) => {
      const columnsBefore = columns.get(cells[0]?.left ?? 0) ?? 0
      const { padding: inRow } = rows[index]!.format
      const written = cells.map(cell => {
        const span = Math.max(1, columns.get(cell.right)! - columns.get(cell.left)!)
        budget.addElements(cell.content.length > 0 ? span : elementsOfCell)
        const own = otherThan(padding, { ...inRow, ...cell.format?.padding })
        return makeCell(cell, own, span, colors)
      })
      return makeRow(rows[index]!.format, columnsBefore, written)
    }),
  ])
}

function placeCells({ format, cells }: TableRow): PlacedCell[] {
  const placed: PlacedCell[] = []
  let left = format.left
  const described = format.cells.length
  // Behind a table in a cell, some programs end more cells than the row has.
  const last = cells.findLastIndex((blocks, index) => index < described || !blocks.every(isEmpty))
  const count = Math.min(described > 0 ? Math.max(last + 1, described) : cells.length, mostColumns)
  for (let index = 0; index < count; index++) {
    const cell = format.cells[index]
    const right = Math.max(cell?.right ?? left + usualWidth, left)
    const former = placed.at(-1)
    if (cell?.continuesRow && former) placed[placed.length - 1] = { ...former, right }
    else placed.push({ left, right, format: cell, content: cells[index] ?? [] })
    left = right
  }
  return placed
}

const isEmpty = (block: XmlElement) => block.name === 'w:p' && !childElement(block, 'w:r')

function makeRow(
  format: RowFormat,
  columnsBefore: number,
  cells: readonly XmlElement[],
): XmlElement {
  return makeElement('w:tr', {}, [
    makeElement('w:trPr', {}, [
      columnsBefore > 0 ? property('w:gridBefore', columnsBefore) : undefined,
      format.isHeader ? makeElement('w:tblHeader') : undefined,
      format.keepsTogether ? makeElement('w:cantSplit') : undefined,
      format.height
        ? makeElement('w:trHeight', {
            'w:val': Math.abs(format.height),
            'w:hRule': format.height < 0 ? 'exact' : 'atLeast',
          })
        : undefined,
    ]),
    ...cells,
  ])
}

/** The sides of a cell whose padding isn't that of the whole table. */
function otherThan(usual: Padding, padding: Padding): Padding {
  const sides = Object.entries(padding) as [keyof Padding, number][]
  return Object.fromEntries(sides.filter(([side, width]) => width !== usual[side]))
}

function makeMargins(padding: Padding): XmlElement[] {
  return Object.entries(padding).map(([side, width]) =>
    makeElement(`w:${side}`, { 'w:w': width, 'w:type': 'dxa' }),
  )
}

function makeCell(
  { left, right, format, content }: PlacedCell,
  padding: Padding,
  span: number,
  colors: Colors,
): XmlElement {
  const borders = Object.entries(format?.borders ?? {})
  const merge = format?.span
  return makeElement('w:tc', {}, [
    makeElement('w:tcPr', {}, [
      makeElement('w:tcW', { 'w:w': right - left, 'w:type': 'dxa' }),
      span > 1 ? makeElement('w:gridSpan', { 'w:val': span }) : undefined,
      merge ? makeElement('w:vMerge', { 'w:val': merge }) : undefined,
      makeElement(
        'w:tcBorders',
        {},
        borders.map(([side, border]) => makeBorder(`w:${side}`, border, colors)),
      ),
      format && makeGround(format, colors),
      makeElement('w:tcMar', {}, makeMargins(padding)),
      format?.direction ? makeElement('w:textDirection', { 'w:val': format.direction }) : undefined,
      format?.alignment ? makeElement('w:vAlign', { 'w:val': format.alignment }) : undefined,
    ]),
    ...(content.length > 0 ? content : [makeElement('w:p')]),
  ])
}
