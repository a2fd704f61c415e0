import { sum } from 'es-toolkit'
import type { PageBudget } from '#common/painting/page-budget.ts'
import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import { uprightBox } from '../../drawing/box.ts'
import type { Box, ShapeFigure } from '../../drawing/figure.ts'
import { readFlag, readPx } from '../../drawing/read-values.ts'
import { mirrored } from '../../mirrored-row.ts'
import { round } from '../../round.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { boxAttrs } from '../objects/box-nodes.ts'
import type { TableFigure } from '../objects/page-object.ts'
import type { PageContext } from '../pages/page-context.ts'
import { fitRows, unsaidHeight } from './fit-rows.ts'
import { costOfCell, TableCells, type TableGrid } from './table-cells.ts'
import type { CellPlace } from './table-regions.ts'
import { turnedText } from './turned-text.ts'

/** Columns that are shown. Tables hardly have more than fifty. */
const mostColumns = 500

const shownColumns = (table: XmlElement): XmlElement[] =>
  childrenNamed(childElement(table, 'a:tblGrid'), 'a:gridCol').slice(0, mostColumns)

export interface TableNodes {
  /** shapes below the table, for cells with a gradient, pattern or picture: the engine's cells only have plain colours */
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
  const heights = rows.map(row => Math.max(unsaidHeight, round(readPx(row.attributes.h))))
  const runsLeft = readFlag(childElement(table, 'a:tblPr')?.attributes.rtl)
  const cells = new TableCells(table, rows, { widths, heights }, context)
  const fitted = fitRows(cells.rows, heights, box.height, cells.texts)
  const drawn = { widths, heights: fitted.heights }
  const boxOf = (place: CellPlace) => boxOfCell(place, box, drawn, runsLeft)
  const grounds = cells.grounds.drawn.map(({ fill, place }): ShapeFigure => {
    return { kind: 'shape', box: boxOf(place), outline: { type: 'rect' }, fill }
  })
  const { listMap } = cells.lists
  const block: NodeJson = {
    type: 'table_block',
    attrs: { listMap } satisfies SlideAttrsJson<'table_block'>,
    content: [tableNode(fitted.rows, { widths, heights }, runsLeft)],
  }
  return {
    grounds,
    nodes: [
      { type: 'table_box', attrs: boxAttrs(box, { comments }), content: [block] },
      ...cells.turned.flatMap(({ cell, place, run }) => {
        return turnedText(cell, boxOf(place), run, context)
      }),
    ],
  }
}

/** Where a cell lies on the slide, in a table whose corner is that of `table`. */
function boxOfCell(
  { top, left, bottom, right }: CellPlace,
  table: Box,
  { widths, heights }: TableGrid,
  runsLeft: boolean,
): Box {
  return {
    ...uprightBox(sum(widths.slice(left, right + 1)), sum(heights.slice(top, bottom + 1))),
    left: table.left + sum(runsLeft ? widths.slice(right + 1) : widths.slice(0, left)),
    top: table.top + sum(heights.slice(0, top)),
  }
}

/** Rows have the heights of the file: the engine lets them grow with their text by itself. */
function tableNode(
  rows: readonly NodeJson[][],
  { widths, heights }: TableGrid,
  runsLeft: boolean,
): NodeJson {
  const drawnWidths = runsLeft ? widths.toReversed() : widths
  return {
    type: 'table',
    attrs: {
      colgroup: drawnWidths.map(width => ({ width: round(width) })),
    } satisfies SlideAttrsJson<'table'>,
    content: rows.map((row, at): NodeJson => {
      const attrs: SlideAttrsJson<'table_row'> = { height: heights[at] }
      return { type: 'table_row', attrs, content: runsLeft ? mirrored(row) : row }
    }),
  }
}

/** The first rows of a table, as far as the page's budget has room for them. */
function shownRows(table: XmlElement, columns: number, paint: PageBudget): XmlElement[] {
  const rows = childrenNamed(table, 'a:tr')
  // Each row takes its part of the budget, until one is refused.
  const end = rows.findIndex(() => !paint.layOut('rows of tables', columns * costOfCell))
  return end < 0 ? rows : rows.slice(0, end)
}
