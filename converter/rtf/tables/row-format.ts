import { type Border, changeBorder } from '../text/border.ts'

type CellSide = 'top' | 'left' | 'bottom' | 'right'

export interface CellFormat {
  /** Where it ends, in 1/20 pt from the text's edge. */
  right: number
  readonly borders: Partial<Record<CellSide, Border>>
  /** Room between the side and the text, in 1/20 pt, where it isn't that of the table. */
  readonly padding: Partial<Record<CellSide, number>>
  background?: number
  alignment?: 'center' | 'bottom'
  /** Goes on from the cell to the left. */
  continuesRow?: boolean
  /** Part of a cell that reaches over rows: its first, or another one. */
  span?: 'restart' | 'continue'
}

const sides: ReadonlyMap<string, CellSide> = new Map([
  ['clbrdrt', 'top'],
  ['clbrdrl', 'left'],
  ['clbrdrb', 'bottom'],
  ['clbrdrr', 'right'],
])

/** Top and left changed places when these words were first written, and have stayed so. */
const paddings: ReadonlyMap<string, CellSide> = new Map([
  ['clpadl', 'top'],
  ['clpadt', 'left'],
  ['clpadb', 'bottom'],
  ['clpadr', 'right'],
])

/** How a row and its cells look. Each cell is described before its end is named. */
export class RowFormat {
  readonly cells: CellFormat[] = []
  left = 0
  /** 1/20 pt, below 0 for an exact one */
  height = 0
  /** half of the room between the texts of two cells */
  gap = 0
  isHeader = false
  alignment: string | undefined
  isRightToLeft = false
  #next: CellFormat = { right: 0, borders: {}, padding: {} }
  #side: CellSide | undefined

  /** Whether the word says something of rows or cells. */
  control(word: string, value = 0): boolean {
    const side = sides.get(word)
    const padding = paddings.get(word)
    const next = this.#next
    if (padding) {
      // 0 stands for none of its own.
      if (value > 0) next.padding[padding] = value
    } else if (side) {
      this.#side = side
      next.borders[side] = {}
    } else if (word === 'cellx') {
      next.right = value
      this.cells.push(next)
      this.#next = { right: 0, borders: {}, padding: {} }
      this.#side = undefined
    } else if (word === 'trleft') this.left = value
    else if (word === 'trrh') this.height = value
    else if (word === 'trgaph') this.gap = value
    else if (word === 'trhdr') this.isHeader = true
    else if (word === 'trqc') this.alignment = 'center'
    else if (word === 'trqr') this.alignment = 'right'
    else if (word === 'rtlrow') this.isRightToLeft = true
    else if (word === 'clcbpat') next.background = value
    else if (word === 'clvertalc') next.alignment = 'center'
    else if (word === 'clvertalb') next.alignment = 'bottom'
    else if (word === 'clmrg') next.continuesRow = true
    else if (word === 'clvmgf') next.span = 'restart'
    else if (word === 'clvmrg') next.span = 'continue'
    else if (word.startsWith('trbrdr')) this.#side = undefined
    else return this.#changeBorder(word, value)
    return true
  }

  #changeBorder(word: string, value: number): boolean {
    const { borders } = this.#next
    const border = this.#side && changeBorder(borders[this.#side] ?? {}, word, value)
    if (!border) return false
    borders[this.#side!] = border
    return true
  }
}
