import { lineElement } from '../../art/line-element.ts'
import { option } from '../../art/option-numbers.ts'
import { fillElement } from '../../art/paint-elements.ts'
import type { PaintSource } from '../../art/paint-source.ts'
import { placeMember } from '../../art/place-element.ts'
import type { ArtBox, Shape } from '../../art/shape.ts'
import { mostTableCells } from '../../drawing/drawing-limits.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { PageSource } from '../page-source.ts'
import { readRole } from './shape-role.ts'
import { readShapeText, textElement } from './shape-text.ts'

/** Where columns or rows begin and end, in the group's own space, with their numbers from the first. */
type Edges = ReadonlyMap<number, number>

interface Cell {
  readonly shape: Shape
  readonly box: ArtBox
  readonly column: number
  readonly row: number
  readonly columns: number
  readonly rows: number
}

const tableFlag = 0x01
/** the number that lines have among the kinds of shapes */
const straightLine = 20

/**
 * Tables are stored as groups of their cells and lines, each where it stood. Some programs write these before they know
 * how high their rows are: only a table's grow with their text. Undefined for all other groups.
 */
export function tableElement(
  { options, space, members }: Shape,
  box: ArtBox,
  source: PageSource,
  paint: PaintSource,
): XmlElement | undefined {
  const isTable = ((options.number(option.tableFlags) ?? 0) & tableFlag) !== 0
  if (!isTable || !space) return undefined
  const shapes = members.filter(({ preset }) => preset !== straightLine)
  const lefts = edgesOf(shapes.flatMap(({ box }) => (box ? [box.left, box.left + box.width] : [])))
  const tops = edgesOf(shapes.flatMap(({ box }) => (box ? [box.top, box.top + box.height] : [])))
  const onPage = (part: Partial<ArtBox>) => placeMember({ ...space, ...part }, { space, box })
  const widths = lengthsBetween(lefts).map(width => onPage({ width }).width)
  const heights = lengthsBetween(tops).map(height => onPage({ height }).height)
  const cells = findCells(shapes, lefts, tops)
  if (!cells) return undefined
  const lines = findLines(members, lefts, tops, source)
  const grid = heights.map(() => widths.map(() => makeElement('a:tc')))
  for (const cell of cells) {
    const { column, row, columns, rows } = cell
    for (let y = row; y < row + rows; y++) {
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

const besideMerged = makeElement('a:tc', { hMerge: 1 })
const belowMerged = makeElement('a:tc', { vMerge: 1 })

function edgesOf(places: readonly number[]): Edges {
  const sorted = [...new Set(places)].sort((a, b) => a - b)
  return new Map(sorted.map((place, at) => [place, at]))
}

function lengthsBetween(edges: Edges): readonly number[] {
  const places = [...edges.keys()]
  return places.slice(1).map((end, at) => end - places[at]!)
}

/** Undefined where they are too many, or lie over each other. */
function findCells(shapes: readonly Shape[], lefts: Edges, tops: Edges): Cell[] | undefined {
  const width = lefts.size - 1
  if (width * (tops.size - 1) > mostTableCells) return undefined
  const taken = new Set<number>()
  const cells: Cell[] = []
  for (const shape of shapes) {
    const { box } = shape
    if (!box) continue
    const [column, row] = [lefts.get(box.left)!, tops.get(box.top)!]
    const columns = lefts.get(box.left + box.width)! - column
    const rows = tops.get(box.top + box.height)! - row
    for (let y = row; y < row + rows; y++) {
      for (let x = column; x < column + columns; x++) {
        const place = y * width + x
        if (taken.has(place)) return undefined
        taken.add(place)
      }
    }
    if (columns > 0 && rows > 0) cells.push({ shape, box, column, row, columns, rows })
  }
  return cells
}

/** Lines by the upper or left edge of a cell that they run along, or by the corner of one that they cross: "above 0 20" */
function findLines(
  members: readonly Shape[],
  lefts: Edges,
  tops: Edges,
  { deck }: PageSource,
): ReadonlyMap<string, Shape> {
  const lines = new Map<string, Shape>()
  for (const line of members) {
    if (!line.box || line.preset !== straightLine) continue
    const { left, top, width, height } = line.box
    if (width > 0 && height > 0 && tops.has(top + height)) {
      lines.set(`${line.flipH === line.flipV ? 'down' : 'up'} ${left} ${top}`, line)
      continue
    }
    const isLying = width > 0
    const edges = isLying ? lefts : tops
    deck.budget.addElements(edges.size)
    for (const at of edges.keys()) {
      if (isLying && at >= left && at < left + width) lines.set(`above ${at} ${top}`, line)
      if (!isLying && at >= top && at < top + height) lines.set(`beside ${left} ${at}`, line)
    }
  }
  return lines
}

function cellElement(
  { shape, box: { left, top, width, height }, columns, rows }: Cell,
  lines: ReadonlyMap<string, Shape>,
  source: PageSource,
  paint: PaintSource,
): XmlElement {
  const { parents } = source.deck
  const whole = parents.complete(shape)
  const border = (name: string, edge: string) => {
    const line = lines.get(edge)
    return line && { ...lineElement(parents.complete(line), paint), name }
  }
  const text = readShapeText(whole, source)
  const body = text && textElement(text, whole, readRole(shape), source)
  const frame = childElement(body, 'a:bodyPr')?.attributes ?? {}
  const { lIns: marL, tIns: marT, rIns: marR, bIns: marB, anchor, vert } = frame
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
