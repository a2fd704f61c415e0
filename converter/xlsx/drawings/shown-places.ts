import { type Anchor, type Position, settle, sizeOf } from './position.ts'
import type { SheetGrid } from './sheet-grid.ts'

/** A picture among rows that are shown higher than the file has them. */
interface KeptPicture {
  readonly from: Anchor
  readonly to: Anchor
  /** where `from` is shown */
  readonly start: Anchor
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
  /** What lies on another one comes after it. */
  readonly #pictures: KeptPicture[] = []

  constructor(grid: SheetGrid, pictures: readonly Position[]) {
    this.#grid = grid
    const stretched = pictures.filter(position => position.type === 2).slice(0, mostPictures)
    stretched.sort((a, b) => a.from.row - b.from.row || a.from.rowOffset - b.from.rowOffset)
    for (const { from, to } of stretched) {
      const shown = {
        type: 2,
        from: this.#keepAmongTexts(from),
        to: this.#keepAmongTexts(to),
      } as const
      const height = grid.storedDistance(from, to)
      // In a row that is as high as its texts, a picture grows with them.
      if (height === undefined || height >= sizeOf(shown, grid).height) continue
      this.#pictures.push({ from, to, start: this.#showCorner(from) })
    }
  }

  place(stored: Position): Position {
    if (stored.type === 0) return stored
    const from = this.#showCorner(stored.from)
    return stored.type === 1
      ? { ...stored, from }
      : { ...stored, from, to: this.#showCorner(stored.to) }
  }

  #showCorner(corner: Anchor): Anchor {
    const grid = this.#grid
    const picture = this.#pictures.find(one => isOn(one, corner))
    const down = picture && grid.storedDistance(picture.from, corner)
    const shown = this.#keepAmongTexts(corner)
    if (!picture || down === undefined) return shown
    const { start } = picture
    const [row, rowOffset] = settle(start.row, start.rowOffset + down, at => grid.heightOf(at))
    return { ...shown, row, rowOffset }
  }

  #keepAmongTexts({ row, col, rowOffset, colOffset }: Anchor): Anchor {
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

function isOn({ from, to }: KeptPicture, { row, col, rowOffset, colOffset }: Anchor): boolean {
  return (
    isBetween(row, rowOffset, from.row, from.rowOffset, to.row, to.rowOffset) &&
    isBetween(col, colOffset, from.col, from.colOffset, to.col, to.colOffset)
  )
}

function isBetween(
  line: number,
  offset: number,
  first: number,
  firstOffset: number,
  last: number,
  lastOffset: number,
): boolean {
  const isAfter = line > first || (line === first && offset >= firstOffset)
  return isAfter && (line < last || (line === last && offset <= lastOffset))
}
