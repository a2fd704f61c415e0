import { tabStep } from '../engine-measures.ts'
import type { LineSpaceRecord } from './line-results.ts'

// How documents and slides break their paragraphs, for those who draw them and those who measure them before.

export const paragraphRules = {
  breakSpaceType: 'after_every_spaces',
  // As in word processors: a word doesn't leave its line because of the space after it.
  whiteSpaceRule: 'pre-wrap',
  overflowWrapType: 'break-word',
  hangingPoints: 'whole',
  /** px */
  defaultTabStopStep: tabStep,
} as const

/**
 * px. Office programs put no text into less than an inch (96 px), of which the distance to a drawing may take its part, mostly
 * 12 px.
 */
export const leastRoom = 83

/** px; no letter is as narrow */
export const narrowestLetter = 4

/** A longer text doesn't go on letter below letter where it has no room. */
const mostLettersInColumn = 200

/**
 * The room of a line, where a paragraph has so many letters. A long one that would stand letter below letter gets `leastRoom`,
 * and reaches out of its place.
 */
export function fitWords(space: LineSpaceRecord, letters: number): LineSpaceRecord {
  const { width, margin: [start, end] = [0, 0] } = space
  const isReadable = width - start - end >= narrowestLetter || letters <= mostLettersInColumn
  return isReadable ? space : { ...space, margin: [start, width - start - leastRoom] }
}
