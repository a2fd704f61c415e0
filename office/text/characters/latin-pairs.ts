import { isPrintableAscii } from './ascii-pairs.ts'

/*
 * Texts of Latin, Greek or Cyrillic letters and usual punctuation need none of Unicode's tables to know where a
 * line may end. That is most texts.
 */

const LETTER = 1
/** No line ends beside one. */
const CLINGING = 2
/** No line ends after one. */
const OPENING = 3
/** Belongs to the number beside it. */
const AMOUNT = 4
/** A line may end after one, but not before. */
const DASH = 5
/** A line may end on both sides. */
const EM_DASH = 6
/** No line ends before one, and after one where it does after an amount. */
const POINT = 7

/** Beyond ASCII. From the first character to the last. */
const letters: readonly (readonly [first: number, last: number])[] = [
  [0xc0, 0x24f],
  [0x388, 0x481],
  [0x48a, 0x52f],
]

/** The others. */
const signs: readonly (readonly [kind: number, signs: string])[] = [
  [LETTER, 'ªº¹²³¼½¾§µ©®™←↑→↓≈≠≤≥•●○◦■□▪➢✓'],
  [CLINGING, '‘’“”«»\u00a0'],
  [OPENING, '¿¡'],
  [AMOUNT, '€£¥°±−'],
  [DASH, '–…'],
  [EM_DASH, '—'],
  [POINT, '·'],
]

const kinds = new Map(
  signs.flatMap(([kind, text]) => Array.from(text, sign => [sign.charCodeAt(0), kind] as const)),
)

const allSigns = signs.map(([, text]) => text).join('')
const hyphen = 0x2d
const allLetters = letters.map(([first, last]) => String.fromCharCode(first, hyphen, last)).join('')
/** Looks for one such character: matching the whole of a long text takes ten times as long. */
const unusualCharacter = new RegExp(`[^\\0-~${allLetters}${allSigns}]`)

/** Whether `mayBreakLatinPair` answers for all that the text consists of. */
export function isUsualLatinText(text: string): boolean {
  return !unusualCharacter.test(text)
}

/** Of two characters, at least one of them beyond ASCII. Undefined where it takes more to tell. */
export function mayBreakLatinPair(before: number, unit: number): boolean | undefined {
  const kind = kindOf(before)
  const first = kind === POINT ? AMOUNT : kind
  const second = kindOf(unit)
  if (first === undefined || second === undefined) return undefined
  if (first === CLINGING || first === OPENING) return false
  if (second === CLINGING || second === DASH || second === POINT) return false
  if (second === EM_DASH) return first !== EM_DASH && !isOneOf('"\'([{', before)
  if (first === DASH || first === EM_DASH) return !isOneOf('!"\'),-./:;?]|}', unit)
  if (second === AMOUNT || second === OPENING) {
    return first === AMOUNT || isOneOf('!$%)+,-./:;?\\]|}', before)
  }
  if (first === AMOUNT) return isOneOf('$%(+[\\{', unit)
  return second === LETTER && isOneOf('!/?|}', before)
}

/** 0 for ASCII. */
function kindOf(unit: number): number | undefined {
  if (isPrintableAscii(unit)) return 0
  if (letters.some(([first, last]) => first <= unit && unit <= last)) return LETTER
  return kinds.get(unit)
}

const isOneOf = (characters: string, unit: number) => characters.includes(String.fromCharCode(unit))
