import { type Border, changeBorder } from '../text/border.ts'
import type { Ground } from '../text/ground.ts'
import { type CellSide, type Padding, PaddingWords } from './padding-words.ts'

/** Also those from corner to corner */
type LineSide = CellSide | 'tl2br' | 'tr2bl'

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

export const sides: ReadonlyMap<string, LineSide> = new Map([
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
const paddingWord = /^(clpad|trpadd)(f?)([ltbr])$/

const newCell = (): CellFormat => ({ right: 0, borders: {}, padding: {} })

/** Words that give a number to the row or to the cell that is being described */
const rowNumbers: ReadonlyMap<string, 'left' | 'height' | 'gap'> = new Map([
  ['trleft', 'left'],
  ['trrh', 'height'],
  ['trgaph', 'gap'],
])
const cellNumbers: ReadonlyMap<string, 'background' | 'pointColor' | 'points'> = new Map([
  ['clcbpat', 'background'],
  ['clcfpat', 'pointColor'],
  ['clshdng', 'points'],
])

/** Words that say by themselves how the row or that cell looks */
const rowLooks: ReadonlyMap<string, Partial<RowFormat>> = new Map<string, Partial<RowFormat>>([
  ['trhdr', { isHeader: true }],
  ['trkeep', { keepsTogether: true }],
  ['trql', { side: 'left' }],
  ['trqc', { side: 'center' }],
  ['trqr', { side: 'right' }],
  ['rtlrow', { isRightToLeft: true }],
])
const cellLooks: ReadonlyMap<string, Partial<CellFormat>> = new Map<string, Partial<CellFormat>>([
  ['clvertalc', { alignment: 'center' }],
  ['clvertalb', { alignment: 'bottom' }],
  ['cltxtbrl', { direction: 'tbRl' }],
  ['cltxbtlr', { direction: 'btLr' }],
  ['cltxtbrlv', { direction: 'tbRlV' }],
  ['clmrg', { continuesRow: true }],
  ['clvmgf', { span: 'restart' }],
  ['clvmrg', { span: 'continue' }],
])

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
  /** the cell that is being described */
  #next = newCell()
  #nextPadding = new PaddingWords(cellPaddings)
  /** the side of that cell whose border the next words describe */
  #side: LineSide | undefined

  get padding(): Required<Padding> {
    return { top: 0, left: this.gap, bottom: 0, right: this.gap, ...this.#padding.padding }
  }

  /** Takes in a word. False for one that says nothing of rows or cells. */
  control(word: string, value = 0): boolean {
    const side = sides.get(word)
    const [, owner, unit, paddedSide] = paddingWord.exec(word) ?? []
    const rowNumber = rowNumbers.get(word)
    const cellNumber = cellNumbers.get(word)
    const next = this.#next
    if (paddedSide) {
      const words = owner === 'clpad' ? this.#nextPadding : this.#padding
      words.add(unit !== '', paddedSide, value)
    } else if (side) {
      this.#side = side
      next.borders[side] = {}
    } else if (word === 'cellx') this.#endCell(value)
    else if (rowNumber) this[rowNumber] = value
    else if (cellNumber) next[cellNumber] = value
    else if (rowLooks.has(word)) Object.assign(this, rowLooks.get(word))
    else if (cellLooks.has(word)) Object.assign(next, cellLooks.get(word))
    // Borders of the whole row aren't shown: the words that describe them mustn't change those of a cell.
    else if (word.startsWith('trbrdr')) this.#side = undefined
    else return this.#changeBorder(word, value)
    return true
  }

  /** `right` is where the cell ends that was described, in 1/20 pt from the text's edge. */
  #endCell(right: number): void {
    this.cells.push({ ...this.#next, right, padding: this.#nextPadding.padding })
    this.#next = newCell()
    this.#nextPadding = new PaddingWords(cellPaddings)
    this.#side = undefined
  }

  /** From here on, words for borders describe something else. */
  endBorder(): void {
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
