import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'
import { rightToLeftLetter } from '#common/text/characters/right-to-left-letters.ts'
import { joinAccents } from './drawn-accents.ts'
import { placeLaterLetters } from './later-letters.ts'
import {
  areInColumn,
  leastLength,
  placeOf,
  riseOf,
  type TextPart,
  widestSpace,
} from './line-places.ts'
import { readLine } from './read-line.ts'
import { RepeatedTexts, withoutRepeatedStart } from './repeated-texts.ts'

/** Each is one of the shapes that an Arabic letter has within words, or several letters or marks in one. */
const shapes = /[\ufb50-\ufbff\ufc5e-\ufc63\ufe70-\ufefc]/g
/** pieces; a line without an end would have to wait for all of its page */
const longestLine = 1000
/** The last so many pieces may be drawn once more. */
const mostDrawnAgain = 4

/**
 * Files have the pieces of a line as they are drawn: mostly from left to right, also those of Arabic and Hebrew, in
 * which browsers make a piece of every letter. This hands them on as they are read.
 */
export class ReadingOrder {
  #line: TextPart[] = []
  /**
   * Pieces of text in the line, without the signs of marked content: the search gets a text without these, and its lines
   * have to end at the same places as those of the layer.
   */
  #pieceCount = 0
  readonly #repeated = new RepeatedTexts()

  /** Ends the line that is being gathered, and gives it as it is read. */
  finish(): readonly TextPart[] {
    const line = joinAccents(this.#dropRepeated(this.#line))
    this.#line = []
    this.#pieceCount = 0
    const pieces = line.filter(part => 'str' in part && part.str !== '') as TextItem[]
    const hasRight = pieces.some(({ str }) => rightToLeftLetter.test(str))
    const placed = placeLaterLetters(pieces, hasRight)
    if (hasRight) {
      const texts = placed ?? [{ pieces, isFromRight: undefined }]
      const read = texts.map(text => readLine(text.pieces, text.isFromRight))
      return inPlaceOf(line, read.reduce(joinCells))
    }
    // Without Hebrew and Arabic, it is one text.
    if (placed) return inPlaceOf(line, placed[0]!.pieces)
    if (!stepsBack(pieces)) return line
    const cells = cellsFromRight(pieces).map(cell => (stepsBack(cell) ? readLine(cell) : cell))
    return inPlaceOf(line, cells.reduce(joinCells))
  }

  /** Gives the lines that are complete by now. */
  *take(parts: Iterable<TextPart>): Generator<TextPart> {
    for (const part of parts) {
      if ('str' in part && this.#endLineBefore(part)) yield* this.finish()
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

  /**
   * Ends the line if the piece is on another one, and gives whether it is: between the parts that a page is put together
   * of, the library sees no line end.
   */
  #endLineBefore(piece: TextItem): boolean {
    // Marks are drawn at heights of their own.
    const isLetter = (part: TextPart): part is TextItem =>
      'str' in part && part.width >= leastLength && part.str.trim() !== ''
    if (!isLetter(piece)) return false
    const at = this.#line.findLastIndex(isLetter)
    const last = this.#line[at] as TextItem | undefined
    if (!last) return false
    const rise = Math.abs(riseOf(piece, last))
    const height = Math.max(last.height, piece.height)
    const isBelow = (part: TextPart) => isLetter(part) && areInColumn(part, piece)
    if (rise <= height && (rise <= height / 2 || !this.#line.some(isBelow))) return false
    this.#line[at] = { ...last, hasEOL: true }
    return true
  }

  /** Empties what is drawn a second time. A line of nothing else loses its end, too. */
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
    if (!mark.hasEOL || mark.width >= leastLength || !rightToLeftLetter.test(mark.str)) return null
    const letter = this.#line.findLast(
      (part): part is TextItem => 'str' in part && part.width >= leastLength,
    )
    if (!letter) return null
    if (Math.abs(riseOf(mark, letter)) < letter.height / 2) return null
    this.#line[this.#line.length - 1] = { ...mark, str: '' }
    return { ...mark, hasEOL: false }
  }
}

/** How far the line goes back to the left, from the start of one piece to the end of the next */
const gapBack = (last: TextItem, piece: TextItem): number =>
  placeOf(last, piece) - placeOf(piece, piece) - piece.width

/** Documents from the right do so from word to word, also in lines where all words are from the left. */
const stepsBack = (line: readonly TextItem[]): boolean =>
  line.some((piece, at) => at > 0 && gapBack(line[at - 1]!, piece) > leastLength - piece.width)

/** Parts a line where it steps back further than to the next word. */
function cellsFromRight(line: readonly TextItem[]): readonly TextItem[][] {
  const cells: TextItem[][] = []
  for (const [at, piece] of line.entries()) {
    const last = line[at - 1]
    // The library's own spaces have no height.
    const height = Math.max(last?.height ?? 0, piece.height)
    if (last && gapBack(last, piece) <= widestSpace * height) cells.at(-1)!.push(piece)
    else cells.push([piece])
  }
  return cells
}

/** Between two cells of a line there is a space. */
function joinCells(before: readonly TextItem[], cell: readonly TextItem[]): readonly TextItem[] {
  const last = before.at(-1)
  return last ? [...before.slice(0, -1), { ...last, str: `${last.str} ` }, ...cell] : cell
}

/**
 * The line with these pieces in place of its own, which may be more or fewer. What marks its content stays between them,
 * and the line ends where it did.
 */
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
