import type { TextDirection } from '#common/text/characters/text-direction.ts'
import type { CellFont } from './cell-fonts.ts'

/** A piece of a line in one font and one direction. Widths and heights are px at zoom 1. */
export class TextFragment {
  readonly #text: string
  readonly #width: number
  readonly #font: CellFont | null
  readonly #level: number

  /** The width is the measured one, which is rounded up to whole pixels. */
  constructor(text: string, width: number, font: CellFont | null = null, level = 0) {
    this.#text = text
    this.#width = Math.ceil(width)
    this.#font = font
    this.#level = level
  }

  getText(): string {
    return this.#text
  }

  getWidth(): number {
    return this.#width
  }

  /** null for the cell's own */
  getFont(): CellFont | null {
    return this.#font
  }

  getRtl(): boolean {
    return this.#level % 2 === 1
  }

  /** The bidirectional embedding level, which says where the fragment stands in its line. */
  getLevel(): number {
    return this.#level
  }
}

/** A line's fragments, in the order in which they are read. */
export class TextLine {
  readonly lineHeight: number
  /** from the line's top */
  readonly baselineOffset: number
  readonly #fragments: TextFragment[] = []
  #width = 0

  constructor(metrics: { readonly height: number; readonly lineBoxAscent: number }) {
    this.lineHeight = Math.ceil(metrics.height)
    this.baselineOffset = metrics.lineBoxAscent
  }

  addTextFragment(fragment: TextFragment): void {
    this.#fragments.push(fragment)
    this.#width += fragment.getWidth()
  }

  get fragments(): readonly TextFragment[] {
    return this.#fragments
  }

  /** of all fragments */
  get width(): number {
    return this.#width
  }

  [Symbol.iterator](): IterableIterator<TextFragment> {
    return this.#fragments.values()
  }
}

/** The laid-out text of a cell. */
export class TextBlock {
  readonly #direction: TextDirection
  readonly #lines: TextLine[] = []
  #height = 0
  #width = 0

  constructor(direction: TextDirection = 'ltr') {
    this.#direction = direction
  }

  addTextLine(line: TextLine): void {
    this.#lines.push(line)
    this.#height += line.lineHeight
    this.#width = Math.max(this.#width, line.width)
  }

  getHeight(): number {
    return this.#height
  }

  /** of the widest line */
  getWidth(): number {
    return this.#width
  }

  getDirection(): TextDirection {
    return this.#direction
  }

  [Symbol.iterator](): IterableIterator<TextLine> {
    return this.#lines.values()
  }
}
