import { mostColumns } from '../../docx/text-limits.ts'
import { property } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { RowFormat } from './row-format.ts'

export interface TableRow {
  /** the blocks of each cell */
  readonly cells: readonly (readonly XmlElement[])[]
  readonly format: RowFormat | undefined
}

/** A modern table has one grid of columns, and each cell takes up some of them. `isNested` tells of one in a cell. */
export function tableElement(rows: readonly TableRow[], isNested: boolean): XmlElement {
  const grid = makeGrid(rows)
  const first = rows.find(({ format }) => format)?.format
  const margin = first?.table.inside('w:tblCellMar', 'w:left')?.attributes['w:w']
  // Modern files say where the text of the first column begins, and in a table within a cell, where its border does.
  const indent = (grid[0] ?? 0) + (isNested ? 0 : Number(margin ?? 0))
  return makeElement('w:tbl', {}, [
    makeElement('w:tblPr', {}, [
      makeElement('w:tblLayout', { 'w:type': 'fixed' }),
      ...(first?.table.toElements() ?? []),
      makeElement('w:tblInd', { 'w:w': String(indent), 'w:type': 'dxa' }),
    ]),
    makeElement(
      'w:tblGrid',
      {},
      grid.slice(1).map((edge, index) => {
        return makeElement('w:gridCol', { 'w:w': String(edge - grid[index]!) })
      }),
    ),
    ...rows.map(row => rowElement(row, grid)),
  ])
}

/** twips; edges of different rows that lie nearer to each other are one */
const leastWidth = 15

function makeGrid(rows: readonly TableRow[]): number[] {
  const edges = new Set<number>()
  for (const { format } of rows) for (const edge of format?.edges ?? []) edges.add(edge)
  const sorted = [...edges].sort((a, b) => a - b)
  // Where rows have too many different edges, more of them become one.
  for (let least = leastWidth; ; least *= 2) {
    const grid = sorted.filter(isApart(least))
    if (grid.length <= mostColumns) return grid
  }
}

function isApart(least: number): (edge: number) => boolean {
  let last = Number.NEGATIVE_INFINITY
  return edge => {
    if (edge - last < least) return false
    last = edge
    return true
  }
}

/** The grid's line that the edge belongs to: the last one that doesn't lie behind it. */
function lineOf(edge: number, grid: readonly number[]): number {
  let line = grid.length - 1
  while (line > 0 && grid[line]! > edge) line--
  return line
}

function rowElement({ cells, format }: TableRow, grid: readonly number[]): XmlElement {
  const edges = format?.edges ?? []
  let column = format ? lineOf(edges[0] ?? 0, grid) : 0
  const rowProperties = format?.row.toElements() ?? []
  if (column > 0) rowProperties.push(property('w:gridBefore', column))
  const elements: XmlElement[] = []
  cells.forEach((blocks, index) => {
    const own = format?.cells[index]
    if (own?.isCovered && elements.length > 0) return
    let next = index + 1
    while (format?.cells[next]?.isCovered) next++
    const end = edges[next] === undefined ? column + 1 : lineOf(edges[next]!, grid)
    const span = Math.max(1, end - column)
    column += span
    elements.push(
      makeElement('w:tc', {}, [
        makeElement('w:tcPr', {}, [
          ...(own?.properties.toElements() ?? []),
          property('w:gridSpan', span),
        ]),
        ...blocks,
      ]),
    )
  })
  const borders = format?.table.find('w:tblBorders')
  return makeElement('w:tr', {}, [
    makeElement('w:tblPrEx', {}, [borders]),
    makeElement('w:trPr', {}, rowProperties),
    ...elements,
  ])
}
