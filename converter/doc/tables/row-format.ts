import type { BinaryView } from '../../container/binary-view.ts'
import { tableAlignment } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import {
  isNoBorder,
  longBorderSize,
  longShadingSize,
  noBorder,
  readBorder,
  readColor,
  readShading,
  readShortBorder,
  readShortShading,
  shortBorderSize,
  shortShadingSize,
  textDirections,
} from '../look-values.ts'
import { applyModifiers, type ModifierReader, tableDefinition } from '../modifiers.ts'
import { horizontalOrigins, sidesAcross, sidesDown, verticalOrigins } from '../place-values.ts'
import { PropertySet } from '../property-set.ts'

export interface CellFormat {
  /** what `w:tcPr` holds, but for the cell's place in the table */
  readonly properties: PropertySet
  /** The cell before it reaches over this one. */
  isCovered: boolean
}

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

/** The cells that a modifier is about: it begins with the numbers of the first one and of the one behind the last. */
const cellsOf = ({ cells }: Draft, value: BinaryView): readonly CellFormat[] =>
  cells.slice(value.u8(0), value.u8(1))

/** It has an older code and a newer one. */
const readKeepTogether: Reader = ({ row }, value) => row.setFlag('w:cantSplit', value.u8(0) !== 0)

const readers: ReadonlyMap<number, Reader> = new Map<number, Reader>([
  [tableDefinition, readCells],
  [
    0x9602,
    (draft, value) => {
      draft.gap = Math.max(0, value.i16(0))
    },
  ],
  [
    0x5400,
    (draft, value) => {
      draft.side = sidesOfText[value.u16(0)]
    },
  ],
  [0x548a, ({ table }, value) => table.setValue('w:jc', alignments[value.u16(0)] ?? 'start')],
  [0x3403, readKeepTogether],
  [0x3404, ({ row }, value) => row.setFlag('w:tblHeader', value.u8(0) !== 0)],
  [0x3466, readKeepTogether],
  [0x560b, ({ table }, value) => table.setFlag('w:bidiVisual', value.u16(0) !== 0)],
  [
    0x360d,
    ({ table }, value) => {
      const anchors = value.u8(0)
      const vertAnchor = verticalOrigins[(anchors >> 4) & 3] ?? 'text'
      const horzAnchor = horizontalOrigins[(anchors >> 6) & 3] ?? 'text'
      table.set('w:tblpPr', { 'w:vertAnchor': vertAnchor, 'w:horzAnchor': horzAnchor })
    },
  ],
  [0x940e, ({ table }, value) => setPlace(table, 'w:tblpX', value.i16(0), sidesAcross)],
  [0x940f, ({ table }, value) => setPlace(table, 'w:tblpY', value.i16(0), sidesDown)],
  [0x9410, distance('w:leftFromText')],
  [0x941e, distance('w:rightFromText')],
  [0x9411, distance('w:topFromText')],
  [0x941f, distance('w:bottomFromText')],
  [
    0x9407,
    ({ row }, value) => {
      const height = value.i16(0)
      const rule = height < 0 ? 'exact' : 'atLeast'
      if (height) row.set('w:trHeight', { 'w:val': Math.abs(height), 'w:hRule': rule })
    },
  ],
  [0xd605, (draft, value) => setTableBorders(draft, value, shortBorderSize, readShortBorder)],
  [0xd613, (draft, value) => setTableBorders(draft, value, longBorderSize, readBorder)],
  [0xd609, (draft, value) => shadeCells(draft, 0, value, shortShadingSize, readShortShading)],
  [0xd612, (draft, value) => shadeCells(draft, 0, value, longShadingSize, readShading)],
  [0xd616, (draft, value) => shadeCells(draft, cellsOfList, value, longShadingSize, readShading)],
  [
    0xd60c,
    (draft, value) => shadeCells(draft, 2 * cellsOfList, value, longShadingSize, readShading),
  ],
  [0xd61a, (draft, value) => colorBorders(draft, value, 'w:top')],
  [0xd61b, (draft, value) => colorBorders(draft, value, 'w:left')],
  [0xd61c, (draft, value) => colorBorders(draft, value, 'w:bottom')],
  [0xd61d, (draft, value) => colorBorders(draft, value, 'w:right')],
  [0xd620, (draft, value) => setCellBorders(draft, value, readShortBorder)],
  [0xd62f, (draft, value) => setCellBorders(draft, value, readBorder)],
  [
    0xd62b,
    ({ cells }, value) => {
      const cell = cells[value.u8(0)]
      if (cell) setVerticalMerge(cell, value.u8(1))
    },
  ],
  [
    0xd62c,
    (draft, value) => {
      const align = verticalAligns[value.u8(2)] ?? 'top'
      for (const { properties } of cellsOf(draft, value)) properties.setValue('w:vAlign', align)
    },
  ],
  [
    0x5624,
    (draft, value) => {
      // The first cell reaches over the others.
      for (const cell of cellsOf(draft, value).slice(1)) cell.isCovered = true
    },
  ],
  [0x7629, (draft, value) => setTextDirection(cellsOf(draft, value), value.u16(2))],
  [
    0xd642,
    (draft, value) => {
      for (const { properties } of cellsOf(draft, value)) {
        properties.setFlag('w:hideMark', value.u8(2) !== 0)
      }
    },
  ],
  [0xd634, ({ table }, value) => setMargins([table], 'w:tblCellMar', value)],
  [
    0xd632,
    (draft, value) => {
      const targets = cellsOf(draft, value).map(({ properties }) => properties)
      setMargins(targets, 'w:tcMar', value)
    },
  ],
])

const tableSides = ['w:top', 'w:left', 'w:bottom', 'w:right', 'w:insideH', 'w:insideV']
const cellSides = ['w:top', 'w:left', 'w:bottom', 'w:right']
const verticalAligns = ['top', 'center', 'bottom']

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

/** bytes that a cell says of itself, and those of them before its borders */
const [cellSize, bordersInCell] = [20, 4]

/** The edges of all cells, then what each cell says of itself; the last ones may say nothing. */
function readCells(draft: Draft, value: BinaryView): void {
  const count = value.u8(0)
  draft.edges = Array.from({ length: count + 1 }, (_, index) => value.i16(1 + index * 2))
  const first = 1 + draft.edges.length * 2
  draft.cells = Array.from({ length: count }, (_, index) => {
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
}

function setTextDirection(cells: readonly CellFormat[], direction: number): void {
  const name = textDirections[direction]
  for (const { properties } of cells) {
    if (name) properties.setValue('w:textDirection', name)
    else properties.delete('w:textDirection')
  }
}

/** 1 goes on with the merge above, 3 begins one. */
function setVerticalMerge({ properties }: CellFormat, state: number): void {
  if (state & 1) properties.setValue('w:vMerge', state & 2 ? 'restart' : 'continue')
  else properties.delete('w:vMerge')
}

/** A list with the ground of each cell from the one with the number `first` on, in `size` bytes each. */
function shadeCells(
  { cells }: Draft,
  first: number,
  value: BinaryView,
  size: number,
  read: (value: BinaryView, at: number) => Record<string, string>,
): void {
  for (let at = 0, index = first; at + size <= value.length; at += size, index++) {
    cells[index]?.properties.set('w:shd', read(value, at))
  }
}

/** The cells' own borders have numbered colours; these are exact. */
function colorBorders({ cells }: Draft, value: BinaryView, side: string): void {
  for (let index = 0; index * 4 + 4 <= value.length; index++) {
    const border = cells[index]?.properties.inside('w:tcBorders', side)
    const at = index * 4
    const color = readColor(value, at)
    if (!border || color === 'auto') continue
    const colored = makeElement(side, { ...border.attributes, 'w:color': color })
    cells[index]!.properties.setInside('w:tcBorders', colored)
  }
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

/** In `value`, a bit for each side and the border follow what `cellsOf` reads. */
function setCellBorders(draft: Draft, value: BinaryView, read: typeof readBorder): void {
  const sides = value.u8(2)
  cellSides.forEach((side, bit) => {
    if (!(sides & (1 << bit))) return
    const border = read(value, 3, side) ?? noBorder(side)
    for (const { properties } of cellsOf(draft, value)) properties.setInside('w:tcBorders', border)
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
