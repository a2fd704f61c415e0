import { type Corner, type Position, settle, sizeOf } from './position.ts'
import type { SheetGrid } from './sheet-grid.ts'

/** Where a drawing stands in the file. */
interface Frame {
  readonly from: Corner
  readonly to: Corner
}

/** A picture among rows that are shown higher than the file has them. */
interface KeptPicture extends Frame {
  /** where `from` is shown */
  readonly start: Corner
}

/** All of them are gone through for each drawing. Further ones stretch with their rows. */
const mostPictures = 1000

/**
 * Finds the places of a sheet's drawings where it shows rows higher than the file has them. A drawing keeps its
 * place among the texts of its rows. Pictures also keep their height, and what lies on or under one its place
 * there, such as an arrow on a screenshot.
 */
export class ShownPlaces {
  readonly #grid: SheetGrid
  /** From top to bottom, so that a picture that lies on another one comes after it. */
  readonly #pictures: KeptPicture[] = []

  constructor(grid: SheetGrid, pictures: readonly Position[]) {
    this.#grid = grid
    const stretched = pictures.filter(position => position.type === 2).slice(0, mostPictures)
    stretched.sort((a, b) => compareRows(a.from, b.from))
    for (const { from, to } of stretched) {
      const start = this.#showCorner(from, this.#listTouched({ from, to }))
      const shown = { type: 2, from: start, to: this.#keepAmongTexts(to) } as const
      const height = grid.storedDistance(from, to)
      // In a row that is as high as its texts, a picture grows with them.
      if (height === undefined || height >= sizeOf(shown, grid).height) continue
      this.#pictures.push({ from, to, start })
    }
  }

  place(stored: Position): Position {
    const grid = this.#grid
    const placed = this.placeLines(stored)
    if (stored.type !== 2 || placed.type !== 2) return placed
    // Where a row has no stored height, it isn't known where else the drawing would end.
    if (grid.storedDistance(stored.from, stored.to) === undefined) return placed
    const from = this.#keepAmongTexts(stored.from)
    const to = this.#keepAmongTexts(stored.to)
    const { height } = sizeOf({ type: 2, from, to }, grid)
    // A drawing that begins on a picture and ends below it doesn't become higher by that.
    if (sizeOf(placed, grid).height <= height) return placed
    const start = placed.from
    const [row, rowOffset] = settle(start.row, start.rowOffset + height, at => grid.heightOf(at))
    return { ...placed, to: { ...placed.to, row, rowOffset } }
  }

  /** For lines and arrows: each end stays with what it points to. */
  placeLines(stored: Position): Position {
    if (stored.type === 0) return stored
    const touched = this.#listTouched(frameOf(stored))
    const from = this.#showCorner(stored.from, touched)
    return stored.type === 1
      ? { ...stored, from }
      : { ...stored, from, to: this.#showCorner(stored.to, touched) }
  }

  /** The pictures that a drawing covers a part of. One that ends where it begins isn't among them. */
  #listTouched({ from, to }: Frame): readonly KeptPicture[] {
    return this.#pictures.filter(
      one =>
        compareRows(from, one.to) < 0 &&
        compareRows(to, one.from) > 0 &&
        compareCols(from, one.to) < 0 &&
        compareCols(to, one.from) > 0,
    )
  }

  /** Both corners go with the same pictures, or a drawing beside one would lose its height. */
  #showCorner(corner: Corner, touched: readonly KeptPicture[]): Corner {
    const grid = this.#grid
    const picture = touched.find(
      ({ from, to }) => compareRows(corner, from) >= 0 && compareRows(corner, to) <= 0,
    )
    const down = picture && grid.storedDistance(picture.from, corner)
    const shown = this.#keepAmongTexts(corner)
    if (!picture || down === undefined) return shown
    const { start } = picture
    const [row, rowOffset] = settle(start.row, start.rowOffset + down, at => grid.heightOf(at))
    return { ...shown, row, rowOffset }
  }

  #keepAmongTexts({ row, col, rowOffset, colOffset }: Corner): Corner {
    const grid = this.#grid
    const [former, height] = [grid.storedHeightOf(row), grid.heightOf(row)]
    // Corners end with their cells, which may be hidden.
    const offset = Math.min(rowOffset, former ?? rowOffset)
    return {
      row,
      col,
      rowOffset: former && height ? (offset * height) / former : offset,
      colOffset: Math.min(colOffset, grid.widthOf(col)),
    }
  }
}

/** Both corners of a drawing with a size of its own are told from its first cell. */
function frameOf(position: Exclude<Position, { type: 0 }>): Frame {
  if (position.type === 2) return position
  const { from, width, height } = position
  const to = {
    ...from,
    rowOffset: from.rowOffset + height,
    colOffset: from.colOffset + width,
  }
  return { from, to }
}

const compareRows = (a: Corner, b: Corner): number => a.row - b.row || a.rowOffset - b.rowOffset
const compareCols = (a: Corner, b: Corner): number => a.col - b.col || a.colOffset - b.colOffset
