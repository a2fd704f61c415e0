import type { BinaryView } from '../../container/binary-view.ts'
import { makeElement } from '../../xml/make-element.ts'
import {
  isNoBorder,
  longShadingSize,
  noBorder,
  type readBorder,
  readColor,
  readShading,
  readShortBorder,
  readShortShading,
  shortBorderSize,
  shortShadingSize,
  textDirections,
} from '../look-values.ts'
import { PropertySet } from '../property-set.ts'

export interface CellFormat {
  /** what `w:tcPr` holds, but for the cell's place in the table */
  readonly properties: PropertySet
  /** The cell before it reaches over this one. */
  isCovered: boolean
}

export const cellSides = ['w:top', 'w:left', 'w:bottom', 'w:right']
export const verticalAligns = ['top', 'center', 'bottom']

/** bytes that a cell says of itself, and those of them before its borders */
const [cellSize, bordersInCell] = [20, 4]

/** The edges of all cells, then what each cell says of itself; the last ones may say nothing. */
export function readCells(value: BinaryView): { edges: number[]; cells: CellFormat[] } {
  const count = value.u8(0)
  const edges = Array.from({ length: count + 1 }, (_, index) => value.i16(1 + index * 2))
  const first = 1 + edges.length * 2
  const cells = Array.from({ length: count }, (_, index) => {
    const cell: CellFormat = { properties: new PropertySet(), isCovered: false }
    const at = first + index * cellSize
    if (at + cellSize > value.length) return cell
    // From the second bit on: whether it is covered, its text direction (3 bits), vertical merge (2) and alignment (2)
    const bits = value.u16(at)
    cell.isCovered = (bits & 2) !== 0
    setVerticalMerge(cell, (bits >> 5) & 3)
    const align = verticalAligns[(bits >> 7) & 3]
    if (align) cell.properties.setValue('w:vAlign', align)
    setTextDirection([cell], (bits >> 2) & 7)
    cellSides.forEach((side, place) => {
      const own = at + bordersInCell + place * shortBorderSize
      // A cell that has no line says so; one that says nothing has the table's.
      const border = isNoBorder(value, own) ? noBorder(side) : readShortBorder(value, own, side)
      if (border) cell.properties.setInside('w:tcBorders', border)
    })
    return cell
  })
  return { edges, cells }
}

export function setTextDirection(cells: readonly CellFormat[], direction: number): void {
  const name = textDirections[direction]
  for (const { properties } of cells) {
    if (name) properties.setValue('w:textDirection', name)
    else properties.delete('w:textDirection')
  }
}

/** 1 goes on with the merge above, 3 begins one. */
export function setVerticalMerge({ properties }: CellFormat, state: number): void {
  if (state & 1) properties.setValue('w:vMerge', state & 2 ? 'restart' : 'continue')
  else properties.delete('w:vMerge')
}

/** The cells that a modifier is about: it begins with the numbers of the first one and of the one behind the last. */
export const cellsOf = (cells: readonly CellFormat[], value: BinaryView): readonly CellFormat[] =>
  cells.slice(value.u8(0), value.u8(1))

/** How a list has the ground of each cell: so many bytes, and what reads them. */
interface ShadingForm {
  readonly size: number
  readonly read: (value: BinaryView, at: number) => Record<string, string>
}

export const shortShadings: ShadingForm = { size: shortShadingSize, read: readShortShading }
export const longShadings: ShadingForm = { size: longShadingSize, read: readShading }

/** Reads a list with the ground of each cell from the one with the number `first` on. */
export function shadeCells(
  cells: readonly CellFormat[],
  value: BinaryView,
  { size, read }: ShadingForm,
  first = 0,
): void {
  for (let at = 0, index = first; at + size <= value.length; at += size, index++) {
    cells[index]?.properties.set('w:shd', read(value, at))
  }
}

/** The cells' own borders have numbered colours; these are exact. */
export function colorBorders(cells: readonly CellFormat[], value: BinaryView, side: string): void {
  for (let index = 0; index * 4 + 4 <= value.length; index++) {
    const border = cells[index]?.properties.inside('w:tcBorders', side)
    const at = index * 4
    const color = readColor(value, at)
    if (!border || color === 'auto') continue
    const colored = makeElement(side, { ...border.attributes, 'w:color': color })
    cells[index]!.properties.setInside('w:tcBorders', colored)
  }
}

/** In `value`, a bit for each side and the border follow what `cellsOf` reads. */
export function setCellBorders(
  cells: readonly CellFormat[],
  value: BinaryView,
  read: typeof readBorder,
): void {
  const sides = value.u8(2)
  cellSides.forEach((side, bit) => {
    if (!(sides & (1 << bit))) return
    const border = read(value, 3, side) ?? noBorder(side)
    for (const { properties } of cellsOf(cells, value)) properties.setInside('w:tcBorders', border)
  })
}
