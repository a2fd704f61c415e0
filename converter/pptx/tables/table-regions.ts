import type { DrawingSource } from '../../drawing/drawing-source.ts'
import type { Fill, Line } from '../../drawing/figure.ts'
import { readFlag } from '../../drawing/read-values.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { RunProperties } from '../text/run-properties.ts'
import { type RegionStyle, readRegion, type Side } from './table-styles.ts'

/** What a table's style makes of one cell. */
export interface StyledCell {
  readonly run: RunProperties
  readonly fill: Fill
  readonly borders: Readonly<Record<Side, Line | undefined>>
}

/** The first and last row and column that a cell covers. */
export interface CellPlace {
  readonly top: number
  readonly bottom: number
  readonly left: number
  readonly right: number
}

/**
 * The area of a region that a cell lies in, at whose sides the region has its outer borders. Undefined for cells that aren't
 * in the region.
 */
type AreaAround = (cell: CellPlace) => CellPlace | undefined

interface Region {
  readonly style: RegionStyle
  readonly areaAround: AreaAround
}

interface TableSize {
  readonly rows: number
  readonly columns: number
}

/** The parts of a table that its style paints apart from the rest, such as its first row. */
export class TableRegions {
  /** The later ones win. */
  readonly #regions: readonly Region[]

  constructor(
    style: XmlElement | undefined,
    options: XmlElement['attributes'],
    size: TableSize,
    source: DrawingSource,
  ) {
    this.#regions = listAreas(options, size).flatMap(([name, isOn, areaAround]) => {
      const found = isOn && readRegion(style, name, source)
      return found ? [{ style: found, areaAround }] : []
    })
  }

  styleOf(place: CellPlace): StyledCell {
    const found = this.#regions.flatMap(({ style, areaAround }) => {
      const area = areaAround(place)
      return area ? [{ style, area }] : []
    })
    let run: RunProperties = {}
    let fill: Fill
    for (const { style } of found) {
      run = { ...run, ...style.run }
      if (style.fill !== undefined) fill = style.fill ?? undefined
    }
    const border = (side: Side) => {
      let line: Line | undefined
      for (const { style, area } of found) {
        const inner = side === 'top' || side === 'bottom' ? 'insideH' : 'insideV'
        const own = style.borders[reaches(place, area, side) ? side : inner]
        if (own !== undefined) line = own ?? undefined
      }
      return line
    }
    return {
      run,
      fill,
      borders: {
        left: border('left'),
        top: border('top'),
        right: border('right'),
        bottom: border('bottom'),
      },
    }
  }
}

/** All regions by their names in the table's style, and whether the table has them. */
function listAreas(
  options: XmlElement['attributes'],
  { rows, columns }: TableSize,
): (readonly [name: string, isOn: boolean, areaAround: AreaAround])[] {
  const on = (name: string) => readFlag(options[name])
  const table: CellPlace = { top: 0, left: 0, bottom: rows - 1, right: columns - 1 }
  const row =
    (at: number): AreaAround =>
    ({ top, bottom }) =>
      top <= at && at <= bottom ? { ...table, top: at, bottom: at } : undefined
  const column =
    (at: number): AreaAround =>
    ({ left, right }) =>
      left <= at && at <= right ? { ...table, left: at, right: at } : undefined

  // Bands take turns between the first and the last row or column, where these have a look of their own. Each is a single
  // row or column with outer borders of its own.
  const firstRow = on('firstRow') ? 1 : 0
  const firstColumn = on('firstCol') ? 1 : 0
  const lastRow = on('lastRow') ? rows - 1 : rows
  const lastColumn = on('lastCol') ? columns - 1 : columns
  const rowBand =
    (turn: 0 | 1): AreaAround =>
    ({ top, bottom }) =>
      top >= firstRow && top < lastRow && (top - firstRow) % 2 === turn
        ? { ...table, top, bottom }
        : undefined
  const columnBand =
    (turn: 0 | 1): AreaAround =>
    ({ left, right }) =>
      left >= firstColumn && left < lastColumn && (left - firstColumn) % 2 === turn
        ? { ...table, left, right }
        : undefined

  return [
    ['wholeTbl', true, () => table],
    ['band1V', on('bandCol'), columnBand(0)],
    ['band2V', on('bandCol'), columnBand(1)],
    ['band1H', on('bandRow'), rowBand(0)],
    ['band2H', on('bandRow'), rowBand(1)],
    ['lastCol', on('lastCol'), column(table.right)],
    ['firstCol', on('firstCol'), column(0)],
    ['lastRow', on('lastRow'), row(table.bottom)],
    ['firstRow', on('firstRow'), row(0)],
  ]
}

/** Whether a cell reaches this side of the area that it lies in. */
const reaches = (cell: CellPlace, area: CellPlace, side: Side): boolean =>
  side === 'top' || side === 'left' ? cell[side] <= area[side] : cell[side] >= area[side]
