import { sum } from 'es-toolkit'
import { layoutCosts } from '#common/painting/costs.ts'
import type { PageBudget } from '#common/painting/page-budget.ts'
import { cellPadding } from '#common/text/engine-measures.ts'
import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import { uprightBox } from '../../drawing/box.ts'
import { mixColors, type PaintColor } from '../../drawing/color/paint-color.ts'
import {
  type Box,
  type Fill,
  isPicture,
  type Line,
  type ShapeFigure,
  type Sides,
} from '../../drawing/figure.ts'
import { localChild, localName } from '../../drawing/names.ts'
import { findFill, paintOf, readFill } from '../../drawing/read-fill.ts'
import { readLine } from '../../drawing/read-line.ts'
import { readFlag, readInteger, readPx } from '../../drawing/read-values.ts'
import { mirrored } from '../../mirrored-row.ts'
import { round } from '../../round.ts'
import {
  childElement,
  childrenNamed,
  elements,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { boxAttrs } from '../objects/box-nodes.ts'
import type { TableFigure } from '../objects/page-object.ts'
import type { PageContext } from '../pages/page-context.ts'
import { Lists } from '../text/lists.ts'
import { readCellText } from '../text/read-fitting-text.ts'
import { readMargins } from './cell-margins.ts'
import { type CellText, fitRows } from './fit-rows.ts'
import { type CellPlace, type StyledCell, TableRegions } from './table-regions.ts'
import { findTableStyle, readTableFill, type Side } from './table-styles.ts'
import { isTurned, turnedText } from './turned-text.ts'

/** Cells that a merged one covers in a row or column: hardly a table on a slide has as many. */
const mostMerged = 100

/** People's tables have fifty. */
const mostColumns = 500

/** letters of a short line, which comes with each cell */
const lettersOfCell = 40
/** ms */
const textOfCell = layoutCosts.line + layoutCosts.run + lettersOfCell * layoutCosts.letter
const costOfCell = layoutCosts.cell + textOfCell

const shownColumns = (table: XmlElement): XmlElement[] =>
  childrenNamed(childElement(table, 'a:tblGrid'), 'a:gridCol').slice(0, mostColumns)

export interface TableNodes {
  /** what the engine's cells can't be filled with: gradients, patterns and pictures */
  readonly grounds: readonly ShapeFigure[]
  readonly nodes: readonly NodeJson[]
}

/** Nothing for a table without cells. */
export function tableNodes(
  { table, box }: TableFigure,
  context: PageContext,
  comments?: readonly string[],
): TableNodes {
  const widths = shownColumns(table).map(({ attributes }) => Math.max(1, readPx(attributes.w)))
  const rows = shownRows(table, widths.length, context.paint)
  if (!widths.length || !rows.length) return { grounds: [], nodes: [] }
  const heights = rows.map(row => Math.max(1, round(readPx(row.attributes.h))))
  const reader = new TableReader(table, rows, widths, heights, context)
  const runsLeft = readFlag(childElement(table, 'a:tblPr')?.attributes.rtl)
  const read = rows.map((_, at) => reader.readRow(at))
  const fitted = fitRows(read, heights, box.height, reader.texts)
  const content = fitted.rows.map((cells, at): NodeJson => {
    const attrs: SlideAttrsJson<'table_row'> = { height: heights[at] }
    return { type: 'table_row', attrs, content: runsLeft ? mirrored(cells) : cells }
  })
  const boxOf = ({ top, left, bottom, right }: CellPlace): Box => ({
    ...uprightBox(sum(widths.slice(left, right + 1)), sum(fitted.heights.slice(top, bottom + 1))),
    left: box.left + sum(runsLeft ? widths.slice(right + 1) : widths.slice(0, left)),
    top: box.top + sum(fitted.heights.slice(0, top)),
  })
  const drawnWidths = runsLeft ? widths.toReversed() : widths
  const { listMap } = reader.lists
  const grounds = reader.grounds.map(({ fill, place }): ShapeFigure => {
    return { kind: 'shape', box: boxOf(place), outline: { type: 'rect' }, fill }
  })
  const nodes: NodeJson[] = [
    {
      type: 'table_box',
      attrs: boxAttrs(box, { comments }),
      content: [
        {
          type: 'table_block',
          attrs: { listMap } satisfies SlideAttrsJson<'table_block'>,
          content: [
            {
              type: 'table',
              attrs: {
                colgroup: drawnWidths.map(width => ({ width: round(width) })),
              } satisfies SlideAttrsJson<'table'>,
              content,
            },
          ],
        },
      ],
    },
    ...reader.turned.flatMap(({ cell, place, run }) =>
      turnedText(cell, boxOf(place), run, context),
    ),
  ]
  return { grounds, nodes }
}

/** The first ones, as far as there is room for them. */
function shownRows(table: XmlElement, columns: number, paint: PageBudget): XmlElement[] {
  const rows = childrenNamed(table, 'a:tr')
  const end = rows.findIndex(() => !paint.layOut('rows of tables', columns * costOfCell))
  return end < 0 ? rows : rows.slice(0, end)
}

interface Ground {
  readonly fill: Fill
  readonly place: CellPlace
}

interface TurnedCell {
  readonly cell: XmlElement
  readonly place: CellPlace
  readonly run: StyledCell['run']
}

/** Every row has a cell for every column; this one lies under a merged cell. */
const covered: NodeJson = { type: 'table_cell', content: [{ type: 'paragraph' }] }

class TableReader {
  readonly lists = new Lists()
  /** whose text the table itself lacks */
  readonly turned: TurnedCell[] = []
  /** back to front */
  readonly grounds: Ground[] = []
  /** of the cells in a single row */
  readonly texts = new Map<NodeJson, CellText>()
  readonly #context: PageContext
  /** by row and column, what the file has there */
  readonly #cells: readonly (readonly XmlElement[])[]
  readonly #columns: number
  /** px, by column */
  readonly #widths: readonly number[]
  /** px, by row */
  readonly #heights: readonly number[]
  readonly #regions: TableRegions
  /** that all cells lie on; none where it is one of `grounds` */
  readonly #background: PaintColor | undefined

  constructor(
    table: XmlElement,
    rows: readonly XmlElement[],
    widths: readonly number[],
    heights: readonly number[],
    context: PageContext,
  ) {
    const columns = widths.length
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
    this.#widths = widths
    this.#heights = heights
    this.#regions = new TableRegions(style, options, rows.length, columns, source)
    const own = findFill(properties)
    const fill = own ? readFill(own, source) : readTableFill(style, source)
    this.#background = isPlain(fill) ? fill : undefined
    const place = { top: 0, left: 0, bottom: rows.length - 1, right: columns - 1 }
    if (!isPlain(fill)) this.grounds.push({ fill, place })
  }

  readRow(row: number): NodeJson[] {
    return Array.from({ length: this.#columns }, (_, column) => {
      const cell = this.#cells[row]![column]
      if (!cell || readFlag(cell.attributes.hMerge) || readFlag(cell.attributes.vMerge)) {
        return covered
      }
      return this.#readCell(cell, row, column)
    })
  }

  #readCell(cell: XmlElement, row: number, column: number): NodeJson {
    const { page, paint } = this.#context
    const { source } = page
    const span = (text: string | undefined, room: number) =>
      Math.min(Math.max(readInteger(text), 1), room)
    const colspan = span(cell.attributes.gridSpan, this.#columns - column)
    const rowspan = span(cell.attributes.rowSpan, this.#cells.length - row)
    const place = { top: row, left: column, bottom: row + rowspan - 1, right: column + colspan - 1 }
    const style = this.#regions.styleOf(place)
    const properties = childElement(cell, 'a:tcPr')
    const own = findFill(properties)
    const fill = own ? readFill(own, source) : style.fill
    // Where the page has no room for a gradient or picture, the cell has the plain colour that comes nearest.
    const isDrawnApart = !isPlain(fill) && paint.layOut('colours of cells', layoutCosts.box)
    if (isDrawnApart) this.grounds.push({ fill, place })
    const background = isDrawnApart ? undefined : laidOver(paintOf(fill), this.#background)
    const anchor = properties?.attributes.anchor
    const borders = this.#borderAttrs(place, style)
    // Each is an object of its own. Where that is too much, such text lies in its cell.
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
    const inside = halvesOf(borders)
    const columns = sum(this.#widths.slice(column, column + colspan))
    const width = columns - inside.left - inside.right - 2 * cellPadding
    const height = sum(this.#heights.slice(row, row + rowspan)) - inside.top - inside.bottom
    const text = readCellText(body, { width, height }, this.#context.text, {
      run: style.run,
      paint: this.#context.paint,
      spare: textOfCell,
      lists: this.lists,
      relationships: source.relationships,
      margins: marginsOf(properties, inside),
    })
    const filled = { ...node, content: text.paragraphs }
    if (rowspan === 1) this.texts.set(filled, { text, width, borders: inside.top + inside.bottom })
    return filled
  }

  #borderAttrs(place: CellPlace, style: StyledCell): SlideAttrsJson<'table_cell'> {
    const beside: Readonly<Record<Side, readonly [row: number, column: number]>> = {
      left: [place.top, place.left - 1],
      right: [place.top, place.right + 1],
      top: [place.top - 1, place.left],
      bottom: [place.bottom + 1, place.left],
    }
    const attrs: SlideAttrsJson<'table_cell'> = {}
    for (const side of sides) {
      const { source } = this.#context.page
      const own = findBorder(this.#cells[place.top]![place.left], side)
      const other = this.#findBorderAt(...beside[side], opposite[side])
      const isFirst = side === 'right' || side === 'bottom'
      const line = isFirst ? sharedBorder(own, other) : sharedBorder(other, own)
      const shown = line && isSeen(line) ? readLine(line, source) : undefined
      const border = line ? shown : style.borders[side]
      Object.assign(attrs, borderAttrs(side, border))
    }
    return attrs
  }

  /** Cells under a merged one keep the lines that they had before: what that one says comes first. */
  #findBorderAt(
    row: number,
    column: number,
    side: Side,
    steps = mostMerged,
  ): XmlElement | undefined {
    const cell = this.#cells[row]?.[column]
    const { hMerge, vMerge } = steps > 0 ? (cell?.attributes ?? {}) : {}
    const shown = readFlag(hMerge)
      ? this.#findBorderAt(row, column - 1, side, steps - 1)
      : readFlag(vMerge) && this.#findBorderAt(row - 1, column, side, steps - 1)
    return shown || findBorder(cell, side)
  }
}

/** px of a cell's borders that lie in it. The engine has them take room from the cells at both sides. */
function halvesOf(borders: SlideAttrsJson<'table_cell'>): Sides {
  const half = (border: `border${Capitalize<Side>}`) => Number(borders[`${border}Width`]) / 2
  return {
    left: half('borderLeft'),
    right: half('borderRight'),
    top: half('borderTop'),
    bottom: half('borderBottom'),
  }
}

/** What the paragraphs themselves keep free. */
function marginsOf(properties: XmlElement | undefined, inside: Sides): Sides {
  const { left, right, top, bottom } = readMargins(properties)
  return {
    left: left - inside.left - cellPadding,
    right: right - inside.right - cellPadding,
    top: top - inside.top,
    bottom: bottom - inside.bottom,
  }
}

const sides: readonly Side[] = ['left', 'top', 'right', 'bottom']
const opposite: Readonly<Record<Side, Side>> = {
  left: 'right',
  right: 'left',
  top: 'bottom',
  bottom: 'top',
}
const borderNames: Readonly<Record<Side, string>> = {
  left: 'a:lnL',
  right: 'a:lnR',
  top: 'a:lnT',
  bottom: 'a:lnB',
}

/** A cell's own line; one without any paint says nothing. */
function findBorder(cell: XmlElement | undefined, side: Side): XmlElement | undefined {
  const line = childElement(childElement(cell, 'a:tcPr'), borderNames[side])
  return findFill(line) ? line : undefined
}

/**
 * Of the lines that two neighbours have between them, the wider one is drawn; of equal ones, that of the cell to the
 * right or below. The engine compares whole pixels, so it is told the same of both cells.
 */
function sharedBorder(
  first: XmlElement | undefined,
  second: XmlElement | undefined,
): XmlElement | undefined {
  if (!first || !second) return first ?? second
  return borderWidth(first) > borderWidth(second) ? first : second
}

/** EMU of a line that doesn't say it: 1 px */
const usualWidth = '9525'

const borderWidth = (line: XmlElement) =>
  isSeen(line) ? readPx(line.attributes.w ?? usualWidth) : 0

/** Some programs write lines that are seen through altogether where there are to be none. */
function isSeen(line: XmlElement): boolean {
  if (childElement(line, 'a:noFill')) return false
  const paint = childElement(line, 'a:solidFill')
  return (
    !paint ||
    elements(paint).every(color => {
      return childElement(color, 'a:alpha')?.attributes.val !== '0'
    })
  )
}

const capitalize = (side: Side) => (side[0]!.toUpperCase() + side.slice(1)) as Capitalize<Side>

function borderAttrs(side: Side, line: Line | undefined): SlideAttrsJson<'table_cell'> {
  const name = `border${capitalize(side)}` as const
  const attrs: SlideAttrsJson<'table_cell'> = {}
  attrs[`${name}Width`] = line ? Math.max(1, Math.round(line.width)) : 0
  if (line) attrs[`${name}Color`] = line.color
  if (line?.dashes) attrs[`${name}Style`] = 'dashed'
  return attrs
}

const isPlain = (fill: Fill): fill is PaintColor | undefined =>
  !fill || !(isPicture(fill) || 'blend' in fill)

/** What is seen of a cell on the table's own ground. */
function laidOver(
  fill: PaintColor | undefined,
  ground: PaintColor | undefined,
): PaintColor | undefined {
  if (!fill || fill.opacity === 0) return ground
  if (!ground || fill.opacity === 1) return fill
  const rest = ground.opacity * (1 - fill.opacity)
  const { color } = mixColors([
    { ...fill, weight: fill.opacity },
    { ...ground, weight: rest },
  ])
  return { color, opacity: fill.opacity + rest }
}

function diagonalsOf(
  properties: XmlElement | undefined,
): SlideAttrsJson<'table_cell'>['diagonals'] {
  const hasLine = (name: string) => {
    const fill = findFill(childElement(properties, name))
    return fill !== undefined && localName(fill) !== 'noFill'
  }
  const [leadsDown, leadsUp] = [hasLine('a:lnTlToBr'), hasLine('a:lnBlToTr')]
  if (leadsDown && leadsUp) return 'both'
  return leadsDown ? 'down' : leadsUp ? 'up' : undefined
}
