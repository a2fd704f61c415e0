import { type Border, changeBorder } from '../text/border.ts'
import type { Ground } from '../text/ground.ts'

type CellSide = 'top' | 'left' | 'bottom' | 'right'

/** Also those from corner to corner */
type LineSide = CellSide | 'tl2br' | 'tr2bl'

/** Room between the sides of a cell and its text, in 1/20 pt. */
export type Padding = Readonly<Partial<Record<CellSide, number>>>

export interface CellFormat extends Ground {
  /** Where it ends, in 1/20 pt from the text's edge. */
  right: number
  readonly borders: Partial<Record<LineSide, Border>>
  /** where it isn't that of the row */
  padding: Padding
  alignment?: 'center' | 'bottom'
  /** how its lines run, where they aren't upright */
  direction?: string
  /** Goes on from the cell to the left. */
  continuesRow?: boolean
  /** Part of a cell that reaches over rows: its first, or another one. */
  span?: 'restart' | 'continue'
}

const sides: ReadonlyMap<string, LineSide> = new Map([
  ['clbrdrt', 'top'],
  ['clbrdrl', 'left'],
  ['clbrdrb', 'bottom'],
  ['clbrdrr', 'right'],
  ['cldglu', 'tl2br'],
  ['cldgll', 'tr2bl'],
])

/** Top and left changed places when the words for cells were first written, and have stayed so. */
const cellPaddings: ReadonlyMap<string, CellSide> = new Map([
  ['l', 'top'],
  ['t', 'left'],
  ['b', 'bottom'],
  ['r', 'right'],
])
const rowPaddings: ReadonlyMap<string, CellSide> = new Map([
  ['l', 'left'],
  ['t', 'top'],
  ['b', 'bottom'],
  ['r', 'right'],
])
const directions: ReadonlyMap<string, string> = new Map([
  ['cltxtbrl', 'tbRl'],
  ['cltxbtlr', 'btLr'],
  ['cltxtbrlv', 'tbRlV'],
])
const paddingWord = /^(clpad|trpadd)(f?)([ltbr])$/

/** Each padding has two words, in any order: how much it is, and in which unit. */
class PaddingWords {
  readonly #sides: ReadonlyMap<string, CellSide>
  readonly #widths = new Map<string, number>()
  readonly #units = new Map<string, number>()

  constructor(sides: ReadonlyMap<string, CellSide>) {
    this.#sides = sides
  }

  add(isUnit: boolean, side: string, value: number): void {
    const values = isUnit ? this.#units : this.#widths
    values.set(side, value)
  }

  /** A width of 0 counts only with a unit, and none counts with a unit of 0. */
  get padding(): Padding {
    const padding: Partial<Record<CellSide, number>> = {}
    for (const [letter, width] of this.#widths) {
      const unit = this.#units.get(letter)
      if (unit !== 0 && (width > 0 || unit)) padding[this.#sides.get(letter)!] = width
    }
    return padding
  }
}

/** How a row and its cells look. Each cell is described before its end is named. */
export class RowFormat {
  readonly cells: CellFormat[] = []
  /** 1/20 pt from the text's edge to the first cell */
  left = 0
  /** 1/20 pt, below 0 for an exact one */
  height = 0
  /** 1/20 pt at either side of a cell's text, where the row says nothing of its padding */
  gap = 0
  isHeader = false
  keepsTogether = false
  /** where the row stands */
  side: 'left' | 'center' | 'right' | undefined
  isRightToLeft = false
  readonly #padding = new PaddingWords(rowPaddings)
  #next: CellFormat = { right: 0, borders: {}, padding: {} }
  #nextPadding = new PaddingWords(cellPaddings)
  #side: LineSide | undefined

  get padding(): Required<Padding> {
    return { top: 0, left: this.gap, bottom: 0, right: this.gap, ...this.#padding.padding }
  }

  /** Whether the word says something of rows or cells. */
  control(word: string, value = 0): boolean {
    const side = sides.get(word)
    const [, owner, unit, paddedSide] = paddingWord.exec(word) ?? []
    const next = this.#next
    if (paddedSide) {
      const words = owner === 'clpad' ? this.#nextPadding : this.#padding
      words.add(unit !== '', paddedSide, value)
    } else if (side) {
      this.#side = side
      next.borders[side] = {}
    } else if (word === 'cellx') {
      next.right = value
      next.padding = this.#nextPadding.padding
      this.cells.push(next)
      this.#next = { right: 0, borders: {}, padding: {} }
      this.#nextPadding = new PaddingWords(cellPaddings)
      this.#side = undefined
    } else if (word === 'trleft') this.left = value
    else if (word === 'trrh') this.height = value
    else if (word === 'trgaph') this.gap = value
    else if (word === 'trhdr') this.isHeader = true
    else if (word === 'trkeep') this.keepsTogether = true
    else if (word === 'trql') this.side = 'left'
    else if (word === 'trqc') this.side = 'center'
    else if (word === 'trqr') this.side = 'right'
    else if (word === 'rtlrow') this.isRightToLeft = true
    else if (word === 'clcbpat') next.background = value
    else if (word === 'clcfpat') next.pointColor = value
    else if (word === 'clshdng') next.points = value
    else if (word === 'clvertalc') next.alignment = 'center'
    else if (word === 'clvertalb') next.alignment = 'bottom'
    else if (directions.has(word)) next.direction = directions.get(word)
    else if (word === 'clmrg') next.continuesRow = true
    else if (word === 'clvmgf') next.span = 'restart'
    else if (word === 'clvmrg') next.span = 'continue'
    else if (word.startsWith('trbrdr')) this.#side = undefined
    else return this.#changeBorder(word, value)
    return true
  }

  /** From here on, words for borders describe something else. */
  endLine(): void {
    this.#side = undefined
  }

  #changeBorder(word: string, value: number): boolean {
    const { borders } = this.#next
    const border = this.#side && changeBorder(borders[this.#side] ?? {}, word, value)
    if (!border) return false
    borders[this.#side!] = border
    return true
  }
}
