/*
 * Works out the font, fill and lines that a cell takes from its place in a styled table. `at`
 * first lists the parts of the style that cover the cell, from weakest to strongest, with the
 * sides on which the cell ends each part. That list makes the key of the cell, and merging it,
 * with later parts over earlier ones, makes the overlay. Overlays are kept by key, so a large
 * table needs only a few merges.
 */
import type { Area } from '../area.ts'
import type { Borders, FontJson, FormatOverlay } from '../styles/cell-format.ts'
import type { PartLines, TablePart, TableStyle } from './table-style.ts'

/** Which parts of its style a table shows. */
export interface TableOptions {
  readonly headerRows: number
  readonly totalsRows: number
  readonly showsFirstColumn: boolean
  readonly showsLastColumn: boolean
  readonly showsRowStripes: boolean
  readonly showsColumnStripes: boolean
}

/** A part of the table that a cell belongs to, and the sides on which the cell ends that part, as letters of "trbl" */
type PartOfCell = readonly [part: TablePart, edges: string]

/** How the cells of one table look. Cells that stand alike in it share one overlay. */
export class TableLook {
  readonly area: Area
  /** The name of the style: tables that have the same one share the looks of their cells. */
  readonly name: string
  readonly #style: TableStyle
  readonly #options: TableOptions
  readonly #overlays = new Map<string, FormatOverlay>()

  constructor(name: string, area: Area, style: TableStyle, options: TableOptions) {
    this.name = name
    this.area = area
    this.#style = style
    this.#options = options
  }

  /** The key is the same for cells that look alike. */
  at(row: number, col: number): { readonly key: string; readonly overlay: FormatOverlay } {
    const parts = this.#partsAt(row, col)
    // The top left cell of a larger table with one header row may get "wholeTabletl,headerRowtbl".
    // The edges belong in the key because they decide which lines the cell has.
    const key = parts.map(([name, edges]) => name + edges).join()
    let overlay = this.#overlays.get(key)
    if (!overlay) {
      overlay = this.#merge(parts)
      this.#overlays.set(key, overlay)
    }
    return { key, overlay }
  }

  /** From the weakest to the strongest */
  #partsAt(row: number, col: number): readonly PartOfCell[] {
    const { top, left, bottom, right } = this.area
    const options = this.#options
    const firstData = top + options.headerRows
    const lastData = bottom - options.totalsRows
    const parts: PartOfCell[] = []
    // Parts that the style lacks are skipped here, so `#merge` can count on finding a look for
    // each name.
    const add = (name: TablePart, part: Area) => {
      if (this.#style[name]) parts.push([name, edgesOf(part, row, col)])
    }
    add('wholeTable', this.area)
    const isData = row >= firstData && row <= lastData
    // The order of these steps decides which part wins: row stripes over column stripes, the first
    // column over the last, and header and totals over all of them.
    if (isData && options.showsColumnStripes) {
      const stripe = this.#stripe(col - left, 'firstColumnStripe', 'secondColumnStripe')
      add(stripe.name, {
        top: firstData,
        bottom: lastData,
        left: left + stripe.from,
        right: Math.min(left + stripe.to, right),
      })
    }
    if (isData && options.showsRowStripes) {
      // Stripes count from the first row of data, not of the sheet. The last one may be cut short,
      // and then its lower edge is the last row of data.
      const stripe = this.#stripe(row - firstData, 'firstRowStripe', 'secondRowStripe')
      add(stripe.name, {
        left,
        right,
        top: firstData + stripe.from,
        bottom: Math.min(firstData + stripe.to, lastData),
      })
    }
    if (col === right && options.showsLastColumn) add('lastColumn', { ...this.area, left: right })
    if (col === left && options.showsFirstColumn) add('firstColumn', { ...this.area, right: left })
    if (row < firstData) add('headerRow', { ...this.area, bottom: firstData - 1 })
    if (row > lastData) add('totalRow', { ...this.area, top: lastData + 1 })
    return parts
  }

  /**
   * Finds the stripe at an offset from the start of the data. With sizes 2 and 1, offset 5 lies in
   * the round that starts at 3, past its first two, so it is the second stripe, from 5 to 5. A
   * stripe that the style lacks still takes up its one row or column.
   */
  #stripe(offset: number, first: TablePart, second: TablePart) {
    const sizes = [this.#style[first]?.size ?? 1, this.#style[second]?.size ?? 1] as const
    const both = sizes[0] + sizes[1]
    const start = offset - (offset % both)
    return offset % both < sizes[0]
      ? { name: first, from: start, to: start + sizes[0] - 1 }
      : { name: second, from: start + sizes[0], to: start + both - 1 }
  }

  #merge(parts: readonly PartOfCell[]): FormatOverlay {
    let font: FontJson = {}
    let fill: string | undefined
    const border: [string | null, string | null, string | null, string | null] = [
      null,
      null,
      null,
      null,
    ]
    // Fonts merge property by property, a fill replaces the one before, and each side of the
    // border is replaced alone. What a stronger part leaves open stays as the weaker ones had it.
    for (const [name, edges] of parts) {
      const look = this.#style[name]!
      font = { ...font, ...look.font }
      fill = look.fill ?? fill
      for (const [side, color] of sidesOf(look.lines ?? {}, edges).entries()) {
        if (color) border[side] = color
      }
    }
    return { font, fill, ...(border.some(color => color) && { border }) }
  }
}

/**
 * A part that is one row high gives both "t" and "b", as the cell ends it on both sides.
 */
function edgesOf({ top, left, bottom, right }: Area, row: number, col: number): string {
  return `${row === top ? 't' : ''}${col === right ? 'r' : ''}${row === bottom ? 'b' : ''}${col === left ? 'l' : ''}`
}

/**
 * Sides within the part take its inner lines. For the edges "tl", top and left come from the
 * outline, right from `vertical` and bottom from `horizontal`. An outer side without a line stays
 * null and doesn't fall back to the inner one.
 */
function sidesOf(lines: PartLines, edges: string): Borders {
  const { top, right, bottom, left, horizontal, vertical } = lines
  return [
    (edges.includes('t') ? top : horizontal) ?? null,
    (edges.includes('r') ? right : vertical) ?? null,
    (edges.includes('b') ? bottom : horizontal) ?? null,
    (edges.includes('l') ? left : vertical) ?? null,
  ]
}
