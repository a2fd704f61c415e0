import type { FittedLine } from '../../fonts/line-height.ts'

/** px that a page's lines may be too high or too low, all together */
const mostExcess = 4
const mostLack = 6

/** px that a page may lack for good: nobody sees them, but one too many costs a page its last line */
const unseenLack = 2

/** px that a line may be too high */
const unseenExcess = 0.3

/** px that nobody sees below a paragraph, and the share of a space that nobody misses */
const unseenSpace = 4
const unseenShare = 0.25

/** A paragraph as it is in the file; lengths are px. */
export interface LinesInFile {
  /** of each line */
  readonly height: number
  readonly count: number
  /** below them */
  readonly space: number
}

export interface DrawnLines {
  readonly line: FittedLine
  /** px that the space below them is higher, or lower */
  readonly madeUp: number
}

/**
 * The engine gives lines whole pixels, and not even all of them. Over a page the differences add up to more than a line,
 * and a letter that its author fitted on one page would need two. The spaces between paragraphs make up for that, so that
 * a style has equal lines everywhere. Only where that isn't enough, some paragraphs have others.
 */
export class WholeLines {
  #excess: number
  /** px in the file */
  #height = 0
  /** Which way lines are rounded until they have made up for those before. */
  #makesUp: 'higher' | 'lower' | undefined

  /** `excess` is how many px too high what stands around them is. */
  constructor(excess = 0) {
    this.#excess = excess
  }

  /** px that all so far is too high */
  get excess(): number {
    return this.#excess
  }

  /** px of all so far, in the file */
  get height(): number {
    return this.#height
  }

  /** How to draw the next lines. `draw` finds what comes nearest to a height. */
  take({ height, count, space }: LinesInFile, draw: (height: number) => FittedLine): DrawnLines {
    if (this.#excess > mostExcess) this.#makesUp = 'lower'
    else if (this.#excess < -mostLack) this.#makesUp = 'higher'
    else if (this.#makesUp === 'lower' ? this.#excess <= 0 : this.#excess >= 0) {
      this.#makesUp = undefined
    }
    const part = height - Math.floor(height)
    const isNearlyWhole = part < 0.15 || part > 0.85
    // What is too high can only be made up for by a space that is there.
    const isNearerUp = part >= (space > 0 ? 0.5 : 0.75)
    const isUp = isNearlyWhole || !this.#makesUp ? isNearerUp : this.#makesUp === 'higher'
    const whole = Math.max(1, isUp ? Math.ceil(height) : Math.floor(height))
    let line = draw(whole)
    if (!isUp && line.height > height + unseenExcess) line = draw(Math.max(1, whole - 1))
    this.#excess += count * (line.height - height)
    return { line, madeUp: this.#makeUp(space, unseenLack) }
  }

  /**
   * The same for text in a cell: each line is as near to its height as can be, as those of many rows add up. Lines that
   * are drawn over a form lie where its author had the text.
   */
  takeNearest(
    { height, count, space }: LinesInFile,
    draw: (height: number) => FittedLine,
  ): DrawnLines {
    // Without a space below it, a single line at the top makes up for the rows above. Those after it stay beside the lines
    // of the next cell, which may all be one paragraph.
    const isLower = this.#height === 0 && count === 1 && space === 0 && this.#excess >= 1
    const line = draw(isLower ? height - 1 : height)
    this.#height += count * height + space
    this.#excess += count * (line.height - height)
    return { line, madeUp: this.#makeUp(space, -0.5) }
  }

  /** Whole px, of what is missing beyond `unseen`. */
  #makeUp(space: number, unseen: number): number {
    const isLow = this.#excess < 0
    const missing = Math.max(0, -this.#excess - unseen)
    const added = isLow
      ? Math.floor(Math.min(missing, unseenSpace))
      : -Math.floor(Math.min(this.#excess, space * unseenShare))
    this.#excess += added
    return added
  }

  beginPage(): void {
    this.#excess = 0
    this.#makesUp = undefined
  }
}
