import { breakLines, cutLines, getTextWidth, getWidest } from './measure-lines.ts'
import { splitLevels } from './name-levels.ts'
import type { TextOptions } from './text-options.ts'

// In sizes of the text, for the whole table.
export const lineHeight = 1.2
export const rowGap = 0.3
export const cellPadding = 0.4

/** lines in the name of a category */
const mostLines = 3

/**
 * Of the chart's height: names with a word that is wider than its column stand upright, as long as that takes
 * no more.
 */
const mostUprightShare = 0.25

/** The names of the categories, above their columns. */
interface TableHead {
  /** px */
  readonly height: number
  readonly isUpright: boolean
  /** by category */
  readonly texts: readonly string[]
}

/** Finds out how the names of the categories stand above the columns of a value table. */
export class TableHeads {
  readonly #names: readonly string[]
  readonly #style: TextOptions
  /** px */
  readonly #mostUpright: number
  /** by the width of a column in px: measuring all names takes long */
  readonly #heads = new Map<number, TableHead>()

  constructor(names: readonly string[], style: TextOptions, chartHeight: number) {
    this.#names = names
    this.#style = style
    this.#mostUpright = chartHeight * mostUprightShare
  }

  over(column: number): TableHead {
    let head = this.#heads.get(column)
    if (!head) {
      head = this.#standUpright(column) ?? this.#breakNames(column)
      this.#heads.set(column, head)
    }
    return head
  }

  /** Only names of a single level have the room of one column each. Undefined where they need not stand upright, or can't. */
  #standUpright(column: number): TableHead | undefined {
    const room = column - cellPadding * this.#style.fontSize
    const isWider = (word: string) => getTextWidth(word, this.#style) > room
    const names = this.#names
    if (names.some(name => name.includes('\n'))) return undefined
    if (!names.some(name => name.split(/\s+|(?<=-)/).some(isWider))) return undefined
    const longest = getWidest(names, this.#style)
    if (longest > this.#mostUpright) return undefined
    return { height: longest + rowGap * this.#style.fontSize, isUpright: true, texts: names }
  }

  #breakNames(column: number): TableHead {
    const names = this.#names.map(name => this.#breakCategory(name, column))
    const most = names.reduce((lines, { length }) => Math.max(lines, length), 1)
    const height = (most * lineHeight + rowGap) * this.#style.fontSize
    return { height, isUpright: false, texts: names.map(lines => lines.join('\n')) }
  }

  /** The names of outer levels stand in lines of their own. */
  #breakCategory(name: string, column: number): readonly string[] {
    const { inner, outer } = splitLevels(name)
    const room = column - cellPadding * this.#style.fontSize
    return [...cutLines(breakLines(inner, this.#style, room), mostLines), ...outer]
  }
}
