/*
 * Rebuilds a table's grid from a group of loose cells and lines. The distinct edges of the cells
 * become columns and rows, `findCells` gives each shape its position and span, and `cellElement`
 * writes its text, margins, borders and fill. Edges, cells and line keys all stay in the group's
 * own space, because they are matched by exact number; only widths and heights are converted to
 * the page.
 */
import { lineElement } from '../../art/line-element.ts'
import { option } from '../../art/option-numbers.ts'
import { fillElement } from '../../art/paint-elements.ts'
import type { PaintSource } from '../../art/paint-source.ts'
import { type GroupPlace, placeMember } from '../../art/place-element.ts'
import type { ArtBox, Shape } from '../../art/shape.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { PageSource } from '../page-source.ts'
import { paintSource } from './paint-source.ts'
import { readRole } from './shape-role.ts'
import { readShapeText, textElement } from './shape-text.ts'
import {
  type Cell,
  edgesOf,
  findCells,
  findLines,
  lengthsBetween,
  straightLine,
} from './table-grid.ts'

/**
 * Only the lowest bit counts: 3 marks a table, 2 does not.
 */
const tableFlag = 0x01

/**
 * Tables are stored as groups of their cells and lines, each where it stood. Some programs write these before they know
 * how high their rows are: only a table's grow with their text. Undefined for all other groups.
 */
export function tableElement(
  { options, members }: Shape,
  place: GroupPlace,
  source: PageSource,
): XmlElement | undefined {
  const isTable = ((options.number(option.tableFlags) ?? 0) & tableFlag) !== 0
  if (!isTable) return undefined
  // Lines are left out, as their ends could add edges where no cell begins or ends.
  const shapes = members.filter(({ preset }) => preset !== straightLine)
  // Cells from 0 to 100 and from 100 to 300 give the edges 0, 100 and 300, and so two columns of
  // 100 and 200.
  const lefts = edgesOf(shapes.flatMap(({ box }) => (box ? [box.left, box.left + box.width] : [])))
  const tops = edgesOf(shapes.flatMap(({ box }) => (box ? [box.top, box.top + box.height] : [])))
  // The group's own space fills in the sides that are not given; callers read back only the one
  // they passed.
  const onPage = (part: Partial<ArtBox>) => placeMember({ ...place.space, ...part }, place)
  const widths = lengthsBetween(lefts).map(width => onPage({ width }).width)
  const heights = lengthsBetween(tops).map(height => onPage({ height }).height)
  const cells = findCells(shapes, lefts, tops)
  if (!cells) return undefined
  const lines = findLines(members, lefts, tops, source)
  const paint = paintSource(source)
  // Places that no cell covers keep this empty cell, so every row has as many cells as there are
  // columns.
  const grid = heights.map(() => widths.map(() => makeElement('a:tc')))
  for (const cell of cells) {
    const { column, row, columns, rows } = cell
    for (let y = row; y < row + rows; y++) {
      // A cell at column 1, row 0 that spans 2 by 2 marks column 2 of row 0 as merged beside, and
      // columns 1 and 2 of row 1 as merged below. Its own corner is filled too, so the real cell
      // must be set after this loop.
      grid[y]!.fill(y > row ? belowMerged : besideMerged, column, column + columns)
    }
    grid[row]![column] = cellElement(cell, lines, source, paint)
  }
  return makeElement('a:tbl', {}, [
    makeElement('a:tblPr'),
    makeElement(
      'a:tblGrid',
      {},
      widths.map(w => makeElement('a:gridCol', { w })),
    ),
    ...heights.map((h, row) => makeElement('a:tr', { h }, grid[row])),
  ])
}

/**
 * One object stands in many places of the grid, so it must not be changed in place.
 */
const besideMerged = makeElement('a:tc', { hMerge: 1 })
const belowMerged = makeElement('a:tc', { vMerge: 1 })

function cellElement(
  { shape, box: { left, top, width, height }, columns, rows }: Cell,
  lines: ReadonlyMap<string, Shape>,
  source: PageSource,
  paint: PaintSource,
): XmlElement {
  const { parents } = source.deck
  const whole = parents.complete(shape)
  // A border is the line's ordinary element under another name.
  const border = (name: string, edge: string) => {
    const line = lines.get(edge)
    return line && { ...lineElement(parents.complete(line), paint), name }
  }
  const text = readShapeText(whole, source)
  const body = text && textElement(text, whole, readRole(shape), source)
  const frame = childElement(body, 'a:bodyPr')?.attributes ?? {}
  const { lIns: marL, tIns: marT, rIns: marR, bIns: marB, anchor, vert } = frame
  // A cell at left 0, top 20, 100 wide and 30 high looks for "beside 0 20", "beside 100 20",
  // "above 0 20" and "above 0 50". The keys must be spelt as `findLines` spells them.
  const look = makeElement('a:tcPr', { marL, marT, marR, marB, anchor, vert }, [
    border('a:lnL', `beside ${left} ${top}`),
    border('a:lnR', `beside ${left + width} ${top}`),
    border('a:lnT', `above ${left} ${top}`),
    border('a:lnB', `above ${left} ${top + height}`),
    border('a:lnTlToBr', `down ${left} ${top}`),
    border('a:lnBlToTr', `up ${left} ${top}`),
    fillElement(whole, paint),
  ])
  return makeElement('a:tc', { gridSpan: columns, rowSpan: rows }, [body, look])
}
