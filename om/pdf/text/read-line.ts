import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'
import { leastGap, leastLength, placeOf } from './line-places.ts'
import { withBracketsAsMeant } from './meant-brackets.ts'
import { fromRight, inWordOrder } from './word-order.ts'

/**
 * Puts the pieces of a line with Hebrew or Arabic in the order in which they are read. Which way the line goes is worked
 * out where `isFromRight` doesn't tell.
 */
export function readLine(pieces: readonly TextItem[], isFromRight?: boolean): readonly TextItem[] {
  const read: TextItem[] = []
  for (const { stretch, isApart } of stretchesOf(withMarksAtLetters(pieces))) {
    const last = read.pop()
    if (last) read.push(isApart && !/\s$/.test(last.str) ? { ...last, str: `${last.str} ` } : last)
    read.push(...inWordOrder(stretch, isFromRight))
  }
  return withBracketsAsMeant(withMarksBeforeSpaces(read))
}

/** A mark behind a space is of the word before that. */
function withMarksBeforeSpaces(line: readonly TextItem[]): readonly TextItem[] {
  const read = [...line]
  for (let index = 1; index < read.length; index++) {
    const [before, piece] = [read[index - 1]!, read[index]!]
    const [marks, rest] = splitMarks(piece.str)
    if (!marks || !before.str.endsWith(' ')) continue
    read[index - 1] = { ...before, str: before.str.slice(0, -1) }
    read[index] = { ...piece, str: `${marks} ${rest.trimStart()}` }
  }
  return read
}

/** The marks that a text begins with, and what follows them. */
function splitMarks(text: string): readonly [marks: string, rest: string] {
  const [marks = ''] = /^[\u0591-\u05c7\u064b-\u065f\u0670]+/.exec(text) ?? []
  return [marks, text.slice(marks.length)]
}

/**
 * Marks are drawn before the letter from the right that they stand over, and also before a space between it and the last
 * one. The library sees further spaces around them.
 */
function withMarksAtLetters(pieces: readonly TextItem[]): readonly TextItem[] {
  const placed: TextItem[] = []
  let between: TextItem[] = []
  let last = { start: -Infinity, end: Infinity }
  for (const piece of pieces) {
    if (piece.width < leastLength || piece.str.trim() === '') {
      between.push(piece)
      continue
    }
    const start = placeOf(piece, piece)
    const isApart = start - last.end > piece.height * leastGap
    // Lines that step back are drawn as they are read.
    const isVisual = start > last.start && fromRight.test(piece.str)
    placed.push(...(isVisual ? marksLast(between, isApart) : between), piece)
    between = []
    last = { start, end: start + piece.width }
  }
  return [...placed, ...between]
}

/** What is between two letters, which are apart where there is a space. */
function marksLast(between: readonly TextItem[], isApart: boolean): readonly TextItem[] {
  const marks = between.filter(({ str }) => str.trim() !== '')
  if (marks.length === 0) return between
  const spaces = between.filter(({ str }) => str.trim() === '')
  const space = isApart ? spaces.find(({ width }) => width >= leastLength) : undefined
  const isUnspaced = isApart && !space
  return [
    ...spaces.map(piece => (piece === space ? piece : { ...piece, str: '' })),
    ...marks.map((mark, index) => {
      const str = mark.str.trim()
      return { ...mark, str: index === 0 && isUnspaced ? `${str} ` : str }
    }),
  ]
}

/** of a line's height, by which joined letters lie over each other that are drawn one by one */
const mostJoined = 0.05

interface Stretch {
  readonly stretch: TextItem[]
  /** from the one before, by a space at least */
  readonly isApart: boolean
}

/**
 * Each goes on to the right. Where a line steps back, as it does from cell to cell of some tables and from word to word
 * of some files, that is how it is read.
 */
function stretchesOf(pieces: readonly TextItem[]): readonly Stretch[] {
  const stretches: Stretch[] = [{ stretch: [], isApart: false }]
  let last: TextItem | undefined
  for (const piece of pieces) {
    if (piece.width < leastLength) {
      // A mark over a letter, where the library sees a space, too.
      stretches.at(-1)!.stretch.push(piece.str === ' ' ? { ...piece, str: '' } : piece)
      continue
    }
    const step = last ? placeOf(last, piece) - placeOf(piece, piece) : 0
    const gap = step - piece.width
    if (step > leastLength && gap > -Math.max(leastLength, mostJoined * piece.height)) {
      stretches.push({ stretch: [piece], isApart: gap > piece.height * leastGap })
    } else stretches.at(-1)!.stretch.push(piece)
    last = piece
  }
  return stretches
}
