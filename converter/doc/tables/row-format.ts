import type { BinaryView } from '../../container/binary-view.ts'
import { tableAlignment } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import { longBorderSize, readBorder, readShortBorder, shortBorderSize } from '../look-values.ts'
import { rowCodes } from '../modifier-codes.ts'
import { applyModifiers, type ModifierReader } from '../modifiers.ts'
import { horizontalOrigins, sidesAcross, sidesDown, verticalOrigins } from '../place-values.ts'
import { PropertySet } from '../property-set.ts'
import {
  type CellFormat,
  cellSides,
  cellsOf,
  colorBorders,
  longShadings,
  readCells,
  setCellBorders,
  setTextDirection,
  setVerticalMerge,
  shadeCells,
  shortShadings,
  verticalAligns,
} from './cell-format.ts'

/** How a row looks. Each row says everything of its table anew. */
export interface RowFormat {
  /** twips from the text's edge: where the cells begin, and where the last one ends */
  readonly edges: readonly number[]
  readonly cells: readonly CellFormat[]
  /** what `w:tblPr` holds */
  readonly table: PropertySet
  /** what `w:trPr` holds */
  readonly row: PropertySet
}

interface Draft {
  edges: number[]
  cells: CellFormat[]
  readonly table: PropertySet
  readonly row: PropertySet
  /** twips between a cell's edge and its text, unless the table says more about it */
  gap: number
  /** twips between the table and the text that flows around it */
  readonly distances: Record<string, number>
  /** the side of the text where the table stands, for programs that don't read where its rows begin */
  side?: string
}

/** Rows that follow each other are one table, unless they stand elsewhere or run the other way. */
export function areOfOneTable(one: RowFormat, next: RowFormat): boolean {
  const placeOf = ({ table }: RowFormat) => JSON.stringify(table.find('w:tblpPr')?.attributes)
  return placeOf(one) === placeOf(next) && runsLeft(one.table) === runsLeft(next.table)
}

const runsLeft = (table: PropertySet) => table.find('w:bidiVisual')?.attributes['w:val'] === '1'

export function readRowFormat(lists: readonly BinaryView[]): RowFormat {
  const draft: Draft = {
    edges: [],
    cells: [],
    table: new PropertySet(),
    row: new PropertySet(),
    gap: 0,
    distances: {},
  }
  applyModifiers(lists, readers, draft)
  const { table, gap, distances, side } = draft
  if (!table.find('w:jc')) {
    const alignment = tableAlignment(side, runsLeft(table))
    if (alignment) table.set('w:jc', alignment.attributes)
  }
  // Other tables may have distances, too, but no text flows around them.
  if (table.find('w:tblpPr')) table.set('w:tblpPr', distances)
  for (const margin of ['w:left', 'w:right']) {
    if (!table.inside('w:tblCellMar', margin)) table.setInside('w:tblCellMar', width(margin, gap))
  }
  return draft
}

function width(name: string, twips: number): ReturnType<typeof makeElement> {
  return makeElement(name, { 'w:w': String(twips), 'w:type': 'dxa' })
}

/** A list of the cells' colours has no room for more: two others follow for those further on. */
const cellsOfList = 22

type Reader = ModifierReader<Draft>

const sidesOfText = ['left', 'center', 'right']
const alignments = ['start', 'center', 'end']

const distance =
  (side: string): Reader =>
  ({ distances }, value) => {
    distances[side] = Math.max(0, value.i16(0))
  }

/** It has an older code and a newer one. */
const readKeepTogether: Reader = ({ row }, value) => row.setFlag('w:cantSplit', value.u8(0) !== 0)

const readers: ReadonlyMap<number, Reader> = new Map<number, Reader>([
  [rowCodes.cells, (draft, value) => Object.assign(draft, readCells(value))],
  [
    rowCodes.gap,
    (draft, value) => {
      draft.gap = Math.max(0, value.i16(0))
    },
  ],
  [
    rowCodes.side,
    (draft, value) => {
      draft.side = sidesOfText[value.u16(0)]
    },
  ],
  [
    rowCodes.alignment,
    ({ table }, value) => table.setValue('w:jc', alignments[value.u16(0)] ?? 'start'),
  ],
  [rowCodes.olderKeepTogether, readKeepTogether],
  [rowCodes.isHeading, ({ row }, value) => row.setFlag('w:tblHeader', value.u8(0) !== 0)],
  [rowCodes.keepTogether, readKeepTogether],
  [rowCodes.rightToLeft, ({ table }, value) => table.setFlag('w:bidiVisual', value.u16(0) !== 0)],
  [
    rowCodes.origin,
    ({ table }, value) => {
      const anchors = value.u8(0)
      const vertAnchor = verticalOrigins[(anchors >> 4) & 3] ?? 'text'
      const horzAnchor = horizontalOrigins[(anchors >> 6) & 3] ?? 'text'
      table.set('w:tblpPr', { 'w:vertAnchor': vertAnchor, 'w:horzAnchor': horzAnchor })
    },
  ],
  [rowCodes.x, ({ table }, value) => setPlace(table, 'w:tblpX', value.i16(0), sidesAcross)],
  [rowCodes.y, ({ table }, value) => setPlace(table, 'w:tblpY', value.i16(0), sidesDown)],
  [rowCodes.distanceLeft, distance('w:leftFromText')],
  [rowCodes.distanceRight, distance('w:rightFromText')],
  [rowCodes.distanceTop, distance('w:topFromText')],
  [rowCodes.distanceBottom, distance('w:bottomFromText')],
  [
    rowCodes.height,
    ({ row }, value) => {
      const height = value.i16(0)
      const rule = height < 0 ? 'exact' : 'atLeast'
      // 0 leaves the height to the text, whatever was said before.
      if (height === 0) row.delete('w:trHeight')
      else row.set('w:trHeight', { 'w:val': Math.abs(height), 'w:hRule': rule })
    },
  ],
  [
    rowCodes.olderBorders,
    (draft, value) => setTableBorders(draft, value, shortBorderSize, readShortBorder),
  ],
  [rowCodes.borders, (draft, value) => setTableBorders(draft, value, longBorderSize, readBorder)],
  [rowCodes.olderShading, (draft, value) => shadeCells(draft.cells, value, shortShadings)],
  [rowCodes.shading, (draft, value) => shadeCells(draft.cells, value, longShadings)],
  [
    rowCodes.shadingOfNext,
    (draft, value) => shadeCells(draft.cells, value, longShadings, cellsOfList),
  ],
  [
    rowCodes.shadingOfLast,
    (draft, value) => shadeCells(draft.cells, value, longShadings, 2 * cellsOfList),
  ],
  [rowCodes.topColors, (draft, value) => colorBorders(draft.cells, value, 'w:top')],
  [rowCodes.leftColors, (draft, value) => colorBorders(draft.cells, value, 'w:left')],
  [rowCodes.bottomColors, (draft, value) => colorBorders(draft.cells, value, 'w:bottom')],
  [rowCodes.rightColors, (draft, value) => colorBorders(draft.cells, value, 'w:right')],
  [
    rowCodes.olderCellBorders,
    (draft, value) => setCellBorders(draft.cells, value, readShortBorder),
  ],
  [rowCodes.cellBorders, (draft, value) => setCellBorders(draft.cells, value, readBorder)],
  [
    rowCodes.verticalMerge,
    ({ cells }, value) => {
      const cell = cells[value.u8(0)]
      if (cell) setVerticalMerge(cell, value.u8(1))
    },
  ],
  [
    rowCodes.verticalAlignment,
    (draft, value) => {
      const align = verticalAligns[value.u8(2)] ?? 'top'
      for (const { properties } of cellsOf(draft.cells, value))
        properties.setValue('w:vAlign', align)
    },
  ],
  [
    rowCodes.merge,
    (draft, value) => {
      // The first cell reaches over the others.
      for (const cell of cellsOf(draft.cells, value).slice(1)) cell.isCovered = true
    },
  ],
  [
    rowCodes.textDirection,
    (draft, value) => setTextDirection(cellsOf(draft.cells, value), value.u16(2)),
  ],
  [
    rowCodes.hidesMark,
    (draft, value) => {
      for (const { properties } of cellsOf(draft.cells, value)) {
        properties.setFlag('w:hideMark', value.u8(2) !== 0)
      }
    },
  ],
  [rowCodes.tableMargins, ({ table }, value) => setMargins([table], 'w:tblCellMar', value)],
  [
    rowCodes.cellMargins,
    (draft, value) => {
      const targets = cellsOf(draft.cells, value).map(({ properties }) => properties)
      setMargins(targets, 'w:tcMar', value)
    },
  ],
])

const tableSides = ['w:top', 'w:left', 'w:bottom', 'w:right', 'w:insideH', 'w:insideV']

/** 0 says nothing. Other lengths are stored one larger than they are. */
function setPlace(
  table: PropertySet,
  name: string,
  place: number,
  named: ReadonlyMap<number, string>,
): void {
  const word = named.get(place)
  if (word) table.set('w:tblpPr', { [`${name}Spec`]: word })
  else if (place !== 0) table.set('w:tblpPr', { [name]: place - 1 })
}

/** A list with the border of each side of the table, in `size` bytes each. */
function setTableBorders(
  { table }: Draft,
  value: BinaryView,
  size: number,
  read: typeof readBorder,
): void {
  tableSides.forEach((side, index) => {
    const border = read(value, index * size, side)
    if (border) table.setInside('w:tblBorders', border)
  })
}

const twipsUnit = 3

/** In `value`, a bit for each side, the unit and the length follow what `cellsOf` reads. */
function setMargins(targets: readonly PropertySet[], name: string, value: BinaryView): void {
  const sides = value.u8(2)
  if (value.u8(3) !== twipsUnit) return
  cellSides.forEach((side, bit) => {
    if (!(sides & (1 << bit))) return
    for (const target of targets) target.setInside(name, width(side, value.u16(4)))
  })
}
