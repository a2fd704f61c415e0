import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { type Room, roomOfParagraph } from '../lines/text-room.ts'
import { blockWrappers } from '../sections/sections.ts'
import type { CellTextStyle } from '../styles/paragraph-formats.ts'
import { type Margins, readMargins, sideRoom } from './cell-margins.ts'
import { hasShare, isFixed, storedWidths } from './stored-widths.ts'
import { type GridCell, readTableGrid, type TableGrid } from './table-grid.ts'
import { textDirectionOf } from './text-direction.ts'

/** px that lines of cells and rounding may take */
const tolerance = 2

/** px of a line that runs up or down */
const turnedLine = 20

/** What each column needs for the text of its cells, before they are read. */
export function columnRooms(
  grid: TableGrid,
  margins: Margins | undefined,
  styleOf: (cell: GridCell) => CellTextStyle | undefined,
  source: DocxSource,
): Room[] {
  const rooms = Array.from({ length: grid.columns }, (): Room => ({ least: 0, most: 0 }))
  const merged: { readonly cell: GridCell; readonly room: Room }[] = []
  for (const cell of grid.rows.flatMap(({ slots }) => slots)) {
    if (!cell) continue
    const room = roomOfCell(cell, margins, styleOf(cell), source)
    if (cell.columns > 1) merged.push({ cell, room })
    else rooms[cell.column] = widest(rooms[cell.column]!, room)
  }
  for (const { cell, room } of merged) {
    // What a merged cell needs beyond the room of its columns, these share equally.
    const own = rooms.slice(cell.column, cell.column + cell.columns)
    const lacking = (side: keyof Room) =>
      Math.max(0, room[side] - own.reduce((sum, each) => sum + each[side], 0)) / own.length
    const [least, most] = [lacking('least'), lacking('most')]
    own.forEach((each, at) => {
      rooms[cell.column + at] = { least: each.least + least, most: each.most + most }
    })
  }
  return rooms
}

/** For cells that stand apart: `spacing` is px at each side of a cell. */
export const roomsApart = (rooms: readonly Room[], spacing: number): Room[] =>
  rooms.map(({ least, most }) => ({ least: least + 2 * spacing, most: most + 2 * spacing }))

const widest = (one: Room, other: Room): Room => ({
  least: Math.max(one.least, other.least),
  most: Math.max(one.most, other.most),
})

function roomOfCell(
  { element, properties }: GridCell,
  margins: Margins | undefined,
  style: CellTextStyle | undefined,
  source: DocxSource,
): Room {
  source.package.budget.goOn()
  const own = readMargins(childElement(properties, 'w:tcMar'), margins)
  const text = textDirectionOf(properties)
    ? { least: turnedLine, most: turnedLine }
    : roomOfBlocks(element, style, source)
  const sides = sideRoom(own) + tolerance
  return { least: text.least + sides, most: Math.max(text.least, text.most) + sides }
}

function roomOfBlocks(
  parent: XmlElement,
  style: CellTextStyle | undefined,
  source: DocxSource,
): Room {
  let room: Room = { least: 0, most: 0 }
  for (const block of elements(parent)) {
    if (block.name === 'w:p') room = widest(room, roomOfParagraph(block, source, style))
    else if (block.name === 'w:tbl') room = widest(room, roomOfTable(block, style, source))
    else if (blockWrappers.has(block.name)) room = widest(room, roomOfBlocks(block, style, source))
  }
  return room
}

/**
 * The rooms of tables in cells, which are asked for again by every table around them. They are measured once, in the text
 * style of the cell for which they are first needed.
 */
const known = new WeakMap<XmlElement, Room>()

function roomOfTable(
  table: XmlElement,
  style: CellTextStyle | undefined,
  source: DocxSource,
): Room {
  const found = known.get(table)
  if (found) return found
  const margins = readMargins(childElement(childElement(table, 'w:tblPr'), 'w:tblCellMar'))
  const grid = readTableGrid(table, source)
  const texts = columnRooms(grid, margins, () => style, source)
  const isRigid = isFixed(table)
  // One that takes a part of its cell asks for no width of its own.
  const widths = hasShare(table) ? texts.map(() => 0) : storedWidths(table, grid, 0)
  const columns = widths.map((width, column) =>
    width > 0
      ? { least: isRigid ? width : Math.min(width, texts[column]!.least), most: width }
      : texts[column]!,
  )
  const sum = (side: keyof Room) => columns.reduce((all, column) => all + column[side], 0)
  const room = { least: sum('least'), most: sum('most') }
  known.set(table, room)
  return room
}
