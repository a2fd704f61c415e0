import { sum } from 'es-toolkit'
import { layoutCosts } from '#common/painting/costs.ts'
import { cellPadding } from '#common/text/engine-measures.ts'
import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import type { Sides } from '../../drawing/figure.ts'
import { findFill, readFill } from '../../drawing/read-fill.ts'
import { readFlag, readInteger } from '../../drawing/read-values.ts'
import { localChild } from '../../xml/local-name.ts'
import { childElement, childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'
import type { PageContext } from '../pages/page-context.ts'
import { Lists } from '../text/lists.ts'
import { readCellText } from '../text/read-fitting-text.ts'
import { CellBorders, halvesOf, isSeenLine } from './cell-borders.ts'
import { readMargins } from './cell-margins.ts'
import type { CellText } from './fit-rows.ts'
import { TableGrounds } from './table-grounds.ts'
import { type CellPlace, type StyledCell, TableRegions } from './table-regions.ts'
import { findTableStyle, readTableFill } from './table-styles.ts'
import { isTurned } from './turned-text.ts'

/** letters of a short line: the room that each cell takes for its text before this is read */
const lettersOfCell = 40
/** ms */
const textOfCell = layoutCosts.line + layoutCosts.run + lettersOfCell * layoutCosts.letter
export const costOfCell = layoutCosts.cell + textOfCell

/** px of a table's columns and rows */
export interface TableGrid {
  readonly widths: readonly number[]
  readonly heights: readonly number[]
}

interface TurnedCell {
  readonly cell: XmlElement
  readonly place: CellPlace
  readonly run: StyledCell['run']
}

/** Every row has a cell for every column: this one stands where a merged cell lies over it. */
const covered: NodeJson = { type: 'table_cell', content: [{ type: 'paragraph' }] }

/** The cells of a table. What their nodes can't hold is kept beside them. */
export class TableCells {
  /** with a cell for every column */
  readonly rows: readonly NodeJson[][]
  readonly lists = new Lists()
  /** cells whose text is drawn in a box above the table */
  readonly turned: TurnedCell[] = []
  readonly grounds: TableGrounds
  /** by cell, of those that stand in a single row */
  readonly texts = new Map<NodeJson, CellText>()
  readonly #context: PageContext
  /** by row and column, the `a:tc` of the file */
  readonly #cells: readonly (readonly XmlElement[])[]
  readonly #columns: number
  /** as the file has it: rows may be drawn higher */
  readonly #grid: TableGrid
  readonly #regions: TableRegions
  readonly #borders: CellBorders

  constructor(
    table: XmlElement,
    rows: readonly XmlElement[],
    grid: TableGrid,
    context: PageContext,
  ) {
    const columns = grid.widths.length
    const { source } = context.page
    const properties = childElement(table, 'a:tblPr')
    const id = childElement(properties, 'a:tableStyleId')
    const style =
      childElement(properties, 'a:tableStyle') ??
      findTableStyle(id && ownText(id).trim(), context.tableStyles)
    const options = properties?.attributes ?? {}
    this.#context = context
    this.#cells = rows.map(row => childrenNamed(row, 'a:tc'))
    this.#columns = columns
    this.#borders = new CellBorders(this.#cells, source)
    this.#grid = grid
    this.#regions = new TableRegions(style, options, { rows: rows.length, columns }, source)
    const own = findFill(properties)
    const fill = own ? readFill(own, source) : readTableFill(style, source)
    const place = { top: 0, left: 0, bottom: rows.length - 1, right: columns - 1 }
    this.grounds = new TableGrounds(fill, place, context)
    this.rows = rows.map((_, at) => this.#readRow(at))
  }

  #readRow(row: number): NodeJson[] {
    return Array.from({ length: this.#columns }, (_, column) => {
      const cell = this.#cells[row]![column]
      if (!cell || readFlag(cell.attributes.hMerge) || readFlag(cell.attributes.vMerge)) {
        return covered
      }
      return this.#readCell(cell, row, column)
    })
  }

  #readCell(cell: XmlElement, row: number, column: number): NodeJson {
    const { paint } = this.#context
    const span = (text: string | undefined, room: number) =>
      Math.min(Math.max(readInteger(text), 1), room)
    const colspan = span(cell.attributes.gridSpan, this.#columns - column)
    const rowspan = span(cell.attributes.rowSpan, this.#cells.length - row)
    const place = { top: row, left: column, bottom: row + rowspan - 1, right: column + colspan - 1 }
    const style = this.#regions.styleOf(place)
    const properties = childElement(cell, 'a:tcPr')
    const background = this.grounds.colorOf(properties, style, place)
    const anchor = properties?.attributes.anchor
    const borders = this.#borders.attrsOf(place, style.borders)
    // Turned text is an object of its own. Where the page has no room for one more, it stays in its cell, unturned.
    const isApart = isTurned(cell) && paint.layOut('turned texts', layoutCosts.box)
    if (isApart) this.turned.push({ cell, place, run: style.run })
    const node: NodeJson = {
      type: 'table_cell',
      attrs: {
        verticalAlign: anchor === 'ctr' ? 'middle' : anchor === 'b' ? 'bottom' : 'top',
        ...borders,
        colspan: colspan > 1 ? colspan : undefined,
        rowspan: rowspan > 1 ? rowspan : undefined,
        backgroundColor: background?.color,
        backgroundOpacity: background && background.opacity < 1 ? background.opacity : undefined,
        diagonals: diagonalsOf(properties),
      } satisfies SlideAttrsJson<'table_cell'>,
    }
    const body = localChild(cell, 'txBody')
    if (isApart || !body) return { ...node, content: [{ type: 'paragraph' }] }
    const margins = readMargins(properties)
    const text = this.#readText(body, place, style.run, { margins, borders: halvesOf(borders) })
    const filled = { ...node, content: text.text.paragraphs }
    if (rowspan === 1) this.texts.set(filled, text)
    return filled
  }

  /** All px inside the cell: `margins` are what the file keeps free around the text, `borders` the halves that lie there. */
  #readText(
    body: XmlElement,
    { top, left, bottom, right }: CellPlace,
    run: StyledCell['run'],
    { margins, borders }: { readonly margins: Sides; readonly borders: Sides },
  ): CellText {
    const { page, paint, text } = this.#context
    const cellWidth = sum(this.#grid.widths.slice(left, right + 1))
    const width = cellWidth - borders.left - borders.right - 2 * cellPadding
    const bordersHeight = borders.top + borders.bottom
    const height = sum(this.#grid.heights.slice(top, bottom + 1)) - bordersHeight
    const read = readCellText(body, { width, height }, text, {
      run,
      paint,
      spare: textOfCell,
      lists: this.lists,
      relationships: page.source.relationships,
      margins: paragraphMargins(margins, borders),
    })
    return { text: read, width, borders: bordersHeight }
  }
}

/** What of a cell's margins the paragraphs keep free: the engine's borders and padding already take their part. */
const paragraphMargins = (margins: Sides, borders: Sides): Sides => ({
  left: margins.left - borders.left - cellPadding,
  right: margins.right - borders.right - cellPadding,
  top: margins.top - borders.top,
  bottom: margins.bottom - borders.bottom,
})

function diagonalsOf(
  properties: XmlElement | undefined,
): SlideAttrsJson<'table_cell'>['diagonals'] {
  const hasLine = (name: string) => {
    const line = childElement(properties, name)
    return line !== undefined && findFill(line) !== undefined && isSeenLine(line)
  }
  const [leadsDown, leadsUp] = [hasLine('a:lnTlToBr'), hasLine('a:lnBlToTr')]
  if (leadsDown && leadsUp) return 'both'
  return leadsDown ? 'down' : leadsUp ? 'up' : undefined
}
