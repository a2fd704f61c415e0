import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'
import { rightToLeftLetter } from '#common/text/characters/right-to-left-letters.ts'
import { leastGap, leastLength, mostJoined, placeOf, widestSpace } from './line-places.ts'
import { withBracketsAsMeant } from './meant-brackets.ts'
import { inWordOrder } from './word-order.ts'

/**
 * Puts the pieces of a text in a line in the order in which they are read, where it has Hebrew or Arabic or steps back to the
 * left. Which way it goes is worked out where `isFromRight` doesn't tell.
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

/** Marks of vowels that stand behind a space belong to the word before it. */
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
 * Where a line is drawn from the left, the marks of a Hebrew or Arabic letter come before it, and also before a space that
 * parts it from the letter drawn last. Puts them behind that space, next to their letter, and drops the further spaces
 * that the library sees around them.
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
    const isVisual = start > last.start && rightToLeftLetter.test(piece.str)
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

interface Stretch {
  readonly stretch: TextItem[]
  /** from the one before, by a space at least */
  readonly isApart: boolean
}

/**
 * Parts the line where it steps back to the left, as it does from cell to cell of some tables and from word to word of
 * some files: these are drawn in the order in which they are read. Within a stretch, all goes on to the right.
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
  // A line that never steps back may be one text with wide spaces.
  return stretches.length === 1 ? stretches : stretches.flatMap(partCells)
}

/** Parts a stretch at the spaces that are too wide for those between words. */
function partCells({ stretch, isApart }: Stretch): readonly Stretch[] {
  const cells: Stretch[] = [{ stretch: [], isApart }]
  const widest = widestSpace * Math.max(...stretch.map(({ height }) => height))
  for (const piece of stretch) {
    if (piece.str.trim() === '' && piece.width > widest) cells.push({ stretch: [], isApart: true })
    else cells.at(-1)!.stretch.push(piece)
  }
  return cells
}
