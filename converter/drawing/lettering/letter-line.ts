import type { Matrix } from '#common/matrix.ts'

/** A line of letters in px, at the size in which they were measured */
export interface LetterLine {
  readonly letters: readonly Letter[]
  readonly width: number
  /** from the baseline to the top of the highest letter */
  readonly ascent: number
  /** from the baseline to the end of the lowest letter */
  readonly descent: number
}

export interface Letter {
  readonly text: string
  /** from the beginning of the line */
  readonly left: number
  readonly width: number
}

export interface LetterSizes {
  /** px from line to line, at the size in which the letters were measured */
  readonly distance: number
  /** how many times as large as measured letters are that keep their size; undefined for those that fill their line */
  readonly scale?: number
  /** the share of the room left by a shorter line that stands before it: a half when undefined */
  readonly before?: number
}

/** A letter, and the matrix, as SVG writes it, that moves its left foot from 0 to its place in the box. */
export interface PlacedLetter {
  readonly letter: Letter
  readonly matrix: Matrix
}
