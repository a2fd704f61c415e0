import { codePointBefore } from '#office/model/values/code-points.ts'
import {
  getBidiClass,
  getEmbeddingLevels,
  runsLeftToRight,
} from '../text/characters/embedding-levels.ts'
import type { TextDirection } from '../text/characters/text-direction.ts'
import type { LineResult } from '../text/lines/line-results.ts'

/** Marks without width that stand in for the letters around a line; empty where none is needed. */
export interface NeighbourMarks {
  readonly before: string
  readonly after: string
}

type LetterClass = 'L' | 'R' | 'AL'

const letterMarks: Readonly<Record<LetterClass, string>> = {
  L: '\u200e',
  R: '\u200f',
  AL: '\u061c',
}

/** Digits and what belongs to them, such as a percent sign. */
const numberClasses: ReadonlySet<string> = new Set(['EN', 'AN', 'ET'])

/**
 * The browser orders each line by itself. The place of numbers and punctuation at its ends depends on the
 * letters beyond them, though, which stand on other lines. Nothing for a paragraph without such places.
 */
export function findNeighbourMarks(
  lines: readonly LineResult[],
  direction: TextDirection,
): readonly NeighbourMarks[] | undefined {
  if (lines.length < 2) return undefined
  const text = lines.flatMap(({ inlines }) => inlines.map(inline => inline.text)).join('')
  if (runsLeftToRight(text, direction)) return undefined

  const { levels } = getEmbeddingLevels(text, direction)
  const own = direction === 'rtl' ? 'R' : 'L'
  const sideOf = (offset: number) => (levels[offset]! & 1 ? 'R' : 'L')
  const toMark = (letter: LetterClass) => (letter === own ? '' : letterMarks[letter])

  let letterBefore: LetterClass | undefined
  return lines.map(({ from, to, reason }) => {
    let before = ''
    const first = getBidiClass(text.slice(from, from + 2))
    if (letterBefore && !isLetter(first)) {
      const isBesideLetter =
        numberClasses.has(first) || (letterBefore === 'AL' && sideOf(from) === 'R')
      before = toMark(isBesideLetter ? letterBefore : sideOf(from))
    }

    let end = to
    while (end > from && text.charCodeAt(end - 1) === 0x20) end--
    const isCut = reason === 'overflow'
    const isOpen = isCut && end > from && !findLetter(text, end - 1, end)
    const after = isOpen ? toMark(sideOf(end - 1)) : ''

    // A hard break ends what belongs together.
    letterBefore = isCut ? (findLetter(text, from, to) ?? letterBefore) : undefined
    return { before, after }
  })
}

function isLetter(bidiClass: string): bidiClass is LetterClass {
  return Object.hasOwn(letterMarks, bidiClass)
}

/** The last one between the offsets. */
function findLetter(text: string, from: number, to: number): LetterClass | undefined {
  for (let at = to; at > from; ) {
    const character = String.fromCodePoint(codePointBefore(text, at, from))
    const bidiClass = getBidiClass(character)
    if (isLetter(bidiClass)) return bidiClass
    at -= character.length
  }
  return undefined
}
