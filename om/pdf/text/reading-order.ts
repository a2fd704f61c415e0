import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'
import { joinAccents } from './drawn-accents.ts'
import { placeLaterLetters } from './later-letters.ts'
import { heightOf, leastGap, leastLength, placeOf, type TextPart } from './line-places.ts'
import { RepeatedTexts, withoutRepeatedStart } from './repeated-texts.ts'

const fromRight = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/
/** Each is one of the shapes that an Arabic letter has within words, or several letters or marks in one. */
const shapes = /[\ufb50-\ufbff\ufc5e-\ufc63\ufe70-\ufefc]/g
/** Keep two numbers together, as in 12.5 or 10:30. */
const numberJoint = /^[.,:/٫٬-]$/
/** pieces; a line without an end would have to wait for all of its page */
const longestLine = 1000
/** pieces, of which the last ones may be drawn once more */
const mostDrawnAgain = 4

/** What a piece is: from the right, from the left, a number, or a sign that goes with its neighbours. */
type Kind = 'right' | 'left' | 'number' | 'sign'

/**
 * Files have the pieces of a line as they are drawn: mostly from left to right, also those of Arabic and Hebrew, in
 * which browsers make a piece of every letter. This hands them on as they are read.
 */
export class ReadingOrder {
  #line: TextPart[] = []
  /** of text, which search and layers get alike; the rest only layers do */
  #pieceCount = 0
  readonly #repeated = new RepeatedTexts()

  /** Gives the last line. */
  finish(): readonly TextPart[] {
    const line = joinAccents(this.#dropRepeated(this.#line))
    this.#line = []
    this.#pieceCount = 0
    const pieces = line.filter(part => 'str' in part && part.str !== '') as TextItem[]
    const hasRight = pieces.some(({ str }) => fromRight.test(str))
    const placed = placeLaterLetters(pieces, hasRight)
    if (!placed && !hasRight) return line
    const texts = placed ?? [{ pieces, isFromRight: undefined }]
    const read = texts.map(text =>
      hasRight ? readLine(text.pieces, text.isFromRight) : text.pieces,
    )
    return inPlaceOf(line, read.reduce(joinCells))
  }

  /** Gives the lines that are complete by now. */
  *take(parts: Iterable<TextPart>): Generator<TextPart> {
    for (const part of parts) {
      if ('str' in part && this.#isOnNextLine(part)) yield* this.finish()
      this.#line.push(part)
      if (!('str' in part)) continue
      this.#pieceCount += 1
      if (!part.hasEOL && this.#pieceCount < longestLine) continue
      const mark = this.#takeMarkOfNextLine()
      yield* this.finish()
      if (!mark) continue
      this.#line.push(mark)
      this.#pieceCount = 1
    }
  }

  /** Between the parts that a page is put together of, the library sees no line end. Ends the last line there. */
  #isOnNextLine(piece: TextItem): boolean {
    // Marks are drawn at heights of their own.
    const isLetter = (part: TextPart): part is TextItem =>
      'str' in part && part.width >= leastLength && part.str.trim() !== ''
    if (!isLetter(piece)) return false
    const at = this.#line.findLastIndex(isLetter)
    const last = this.#line[at] as TextItem | undefined
    if (!last) return false
    const rise = Math.abs(heightOf(piece, last) - heightOf(last, last))
    if (rise <= Math.max(last.height, piece.height)) return false
    this.#line[at] = { ...last, hasEOL: true }
    return true
  }

  /** A line that is only drawn again is none. */
  #dropRepeated(line: readonly TextPart[]): readonly TextPart[] {
    let drawn: readonly TextItem[] = []
    const rest = line.map(part => {
      if (!('str' in part) || part.str === '') return part
      const isRepeated = this.#repeated.isRepeated(part)
      const piece = isRepeated ? part : drawn.reduce(withoutRepeatedStart, part)
      if (piece.str !== '') drawn = [...drawn.slice(1 - mostDrawnAgain), piece]
      return isRepeated ? { ...part, str: '' } : piece
    })
    const isText = (part: TextPart) => 'str' in part && part.str.trim() !== ''
    if (rest.some(isText) || !line.some(isText)) return rest
    return rest.map(part => ('str' in part ? { ...part, str: '', hasEOL: false } : part))
  }

  /** The library ends a line behind the mark that the next one begins with. */
  #takeMarkOfNextLine(): TextItem | null {
    const mark = this.#line.at(-1) as TextItem
    if (!mark.hasEOL || mark.width >= leastLength || !fromRight.test(mark.str)) return null
    const letter = this.#line.findLast(
      (part): part is TextItem => 'str' in part && part.width >= leastLength,
    )
    if (!letter) return null
    const rise = heightOf(mark, letter) - heightOf(letter, letter)
    if (Math.abs(rise) < letter.height / 2) return null
    this.#line[this.#line.length - 1] = { ...mark, str: '' }
    return { ...mark, hasEOL: false }
  }
}

function joinCells(before: readonly TextItem[], cell: readonly TextItem[]): readonly TextItem[] {
  const last = before.at(-1)
  return last ? [...before.slice(0, -1), { ...last, str: `${last.str} ` }, ...cell] : cell
}

/** What is marked in the line stays so, though it may be other pieces now, and the line ends where it did. */
function inPlaceOf(line: readonly TextPart[], pieces: readonly TextItem[]): readonly TextPart[] {
  const last = line.findLastIndex(part => 'str' in part && part.str !== '')
  let taken = 0
  return line.flatMap((part, index) => {
    if (!('str' in part) || part.str === '') return part
    const own = pieces.slice(taken, index === last ? undefined : taken + 1)
    taken += own.length
    if (own.length === 0) return { ...part, str: '' }
    return own.map((piece, at) => ({
      ...piece,
      str: piece.str.replace(shapes, lettersOf),
      hasEOL: part.hasEOL && at === own.length - 1,
    }))
  })
}

/** Marks that stand by themselves have a space, which isn't in the text. */
const lettersOf = (shape: string): string => shape.normalize('NFKC').trim()

function kindOf({ str }: TextItem): Kind {
  if (fromRight.test(str)) return 'right'
  if (/\p{L}/u.test(str)) return 'left'
  return /\p{N}/u.test(str) ? 'number' : 'sign'
}

/** `isFromRight` where that is known. */
function readLine(pieces: readonly TextItem[], isFromRight?: boolean): readonly TextItem[] {
  const read: TextItem[] = []
  for (const { stretch, isApart } of stretchesOf(withMarksAtLetters(pieces))) {
    const last = read.pop()
    if (last) read.push(isApart && !/\s$/.test(last.str) ? { ...last, str: `${last.str} ` } : last)
    read.push(...inOrder(stretch, isFromRight))
  }
  for (let index = 1; index < read.length; index++) {
    const [before, piece] = [read[index - 1]!, read[index]!]
    const [marks, rest] = splitMarks(piece.str)
    if (!marks || !before.str.endsWith(' ')) continue
    read[index - 1] = { ...before, str: before.str.slice(0, -1) }
    read[index] = { ...piece, str: `${marks} ${rest.trimStart()}` }
  }
  return withBracketsAsMeant(read)
}

/** Marks that a text begins with are of the word before it. */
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
  /** from the one before, by a space at leastLength */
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

function inOrder(
  pieces: readonly TextItem[],
  isFromRight = beginsAtRight(pieces),
): readonly TextItem[] {
  return isFromRight ? readFromRight(pieces) : readFromLeft(pieces)
}

/** What stands at both ends is of the line's own language, or else what there is more of. */
function beginsAtRight(pieces: readonly TextItem[]): boolean {
  if (pieces.every(piece => kindOf(piece) === 'sign')) return true
  const isWord = (piece: TextItem) => /left|right/.test(kindOf(piece))
  const ends = [pieces.find(isWord), pieces.findLast(isWord)].map(piece => piece && kindOf(piece))
  if (ends[0] === ends[1]) return ends[0] === 'right'
  const letters = textOf(pieces).match(/\p{L}/gu) ?? []
  return letters.filter(letter => fromRight.test(letter)).length * 2 >= letters.length
}

const textOf = (pieces: readonly TextItem[]): string => pieces.map(({ str }) => str).join('')

const mirrored: Readonly<Record<string, string>> = { '(': ')', ')': '(', '[': ']', ']': '[' }
const mirror = (text: string) => text.replace(/[()[\]]/g, bracket => mirrored[bracket]!)

/** Some files say how a bracket looks: what opens a passage from the right is drawn as one that closes. */
function withBracketsAsMeant(line: readonly TextItem[]): readonly TextItem[] {
  const mayTurn = (piece: TextItem) => kindOf(piece) !== 'left'
  const text = textOf(line.filter(mayTurn))
  if (countPairs(mirror(text)) <= countPairs(text)) return line
  return line.map(piece => (mayTurn(piece) ? { ...piece, str: mirror(piece.str) } : piece))
}

function countPairs(text: string): number {
  let [open, pairs] = [0, 0]
  for (const [bracket] of text.matchAll(/[()[\]]/g)) {
    if (bracket === '(' || bracket === '[') open += 1
    else if (open > 0) {
      open -= 1
      pairs += 1
    }
  }
  return pairs
}

/** Passages from the right lie between their first and their last word from there. */
function readFromLeft(pieces: readonly TextItem[]): readonly TextItem[] {
  const read: TextItem[] = []
  let passage: TextItem[] = []
  const endPassage = () => {
    const end = passage.findLastIndex(piece => kindOf(piece) === 'right') + 1
    read.push(...readFromRight(passage.slice(0, end)), ...passage.slice(end))
    passage = []
  }
  for (const piece of pieces) {
    const kind = kindOf(piece)
    if (kind === 'left') endPassage()
    if (kind === 'right' || passage.length > 0) passage.push(piece)
    else read.push(piece)
  }
  endPassage()
  return read
}

/** Words from the left and numbers stay as they are. */
function readFromRight(pieces: readonly TextItem[]): readonly TextItem[] {
  const groups: TextItem[][] = []
  let words: TextItem[] | null = null
  let lastKind: Kind = 'sign'
  let signs: TextItem[] = []
  for (const piece of pieces.flatMap(withSignsApart)) {
    const kind = kindOf(piece)
    if (kind === 'sign') {
      signs.push(piece)
      continue
    }
    if (words && areJoined(lastKind, signs, kind)) {
      words.push(...signs, piece)
    } else {
      words = [piece]
      groups.push(...signs.map(turned), words)
    }
    lastKind = kind
    signs = []
  }
  groups.push(...signs.map(turned))
  return groups.reverse().flat()
}

/** What ends a sentence is drawn before its last number, mostly in one piece with it. */
function withSignsApart(piece: TextItem): readonly TextItem[] {
  const [signs] = /^[.,:;!?]+(?=\p{N})/u.exec(piece.str) ?? []
  if (!signs || kindOf(piece) !== 'number') return [piece]
  return [
    { ...piece, str: signs },
    { ...piece, str: piece.str.slice(signs.length) },
  ]
}

const turned = (sign: TextItem) => [{ ...sign, str: Array.from(sign.str).reverse().join('') }]

/** Dots between a title and its page */
const leader = /([.…·_-])(?:\s*\1){3}/

function areJoined(before: Kind, signs: readonly TextItem[], after: Kind): boolean {
  if (before === 'right' || after === 'right' || leader.test(textOf(signs))) return false
  if (signs.length === 0 || before === 'left' || after === 'left') return true
  return signs.length === 1 && numberJoint.test(signs[0]!.str)
}
