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

interface Region {
  readonly style: RegionStyle
  holds(place: CellPlace): boolean
  /** Whether the region ends at this side of a cell that it holds. */
  endsAt(place: CellPlace, side: Side): boolean
}

/** The parts of a table that its style paints apart from the rest, such as its first row. */
export class TableRegions {
  /** The later ones win. */
  readonly #regions: readonly Region[]

  constructor(
    style: XmlElement | undefined,
    options: XmlElement['attributes'],
    { rows, columns }: { readonly rows: number; readonly columns: number },
    source: DrawingSource,
  ) {
    const on = (name: string) => readFlag(options[name])
    const table: CellPlace = { top: 0, left: 0, bottom: rows - 1, right: columns - 1 }
    const firstRow = on('firstRow') ? 1 : 0
    const firstColumn = on('firstCol') ? 1 : 0
    const lastRow = on('lastRow') ? rows - 1 : rows
    const lastColumn = on('lastCol') ? columns - 1 : columns
    const area = (
      name: string,
      holds: Region['holds'],
      extentAround: (cell: CellPlace) => Partial<CellPlace> = () => ({}),
    ): Region[] => {
      const found = readRegion(style, name, source)
      const endsAt: Region['endsAt'] = (cell, side) =>
        reaches(cell, { ...table, ...extentAround(cell) }, side)
      return found ? [{ style: found, holds, endsAt }] : []
    }
    const row = (name: string, at: number) =>
      area(
        name,
        ({ top, bottom }) => top <= at && at <= bottom,
        () => ({ top: at, bottom: at }),
      )
    const column = (name: string, at: number) =>
      area(
        name,
        ({ left, right }) => left <= at && at <= right,
        () => ({ left: at, right: at }),
      )
    // A band is a single row or column: its outer borders are those of each, not of all bands together.
    const bandOfRows = (name: string, turn: 0 | 1) =>
      area(
        name,
        ({ top }) => top >= firstRow && top < lastRow && (top - firstRow) % 2 === turn,
        ({ top, bottom }) => ({ top, bottom }),
      )
    const bandOfColumns = (name: string, turn: 0 | 1) =>
      area(
        name,
        ({ left }) => left >= firstColumn && left < lastColumn && (left - firstColumn) % 2 === turn,
        ({ left, right }) => ({ left, right }),
      )
    this.#regions = [
      ...area('wholeTbl', () => true),
      ...(on('bandCol') ? [...bandOfColumns('band1V', 0), ...bandOfColumns('band2V', 1)] : []),
      ...(on('bandRow') ? [...bandOfRows('band1H', 0), ...bandOfRows('band2H', 1)] : []),
      ...(on('lastCol') ? column('lastCol', table.right) : []),
      ...(on('firstCol') ? column('firstCol', 0) : []),
      ...(on('lastRow') ? row('lastRow', table.bottom) : []),
      ...(on('firstRow') ? row('firstRow', 0) : []),
    ]
  }

  styleOf(place: CellPlace): StyledCell {
    const found = this.#regions.filter(region => region.holds(place))
    let run: RunProperties = {}
    let fill: Fill
    for (const { style } of found) {
      run = { ...run, ...style.run }
      if (style.fill !== undefined) fill = style.fill ?? undefined
    }
    const border = (side: Side) => {
      let line: Line | undefined
      for (const { style, endsAt } of found) {
        const inner = side === 'top' || side === 'bottom' ? 'insideH' : 'insideV'
        const own = style.borders[endsAt(place, side) ? side : inner]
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

/** Whether a cell reaches this side of the area that it lies in. */
const reaches = (cell: CellPlace, area: CellPlace, side: Side): boolean =>
  side === 'top' || side === 'left' ? cell[side] <= area[side] : cell[side] >= area[side]
