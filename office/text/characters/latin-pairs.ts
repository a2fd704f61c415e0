/*
 * Texts of Latin, Greek or Cyrillic letters and usual punctuation need none of Unicode's tables to know where a
 * line may end. That is most texts.
 */

const LETTER = 1
const DIGIT = 2
/** A sign that belongs to the number beside it. */
const AMOUNT = 3
const OPENING = 4
/** A line may end on both sides. */
const EM_DASH = 5

// No line ends before one of these.

const CLINGING = 6
const CLOSING = 7
/** Closes as well, but lets a line end before a letter. */
const BRACE = 8
/** Stands within numbers, and close to the letters around it. */
const POINT = 9
/** Stands within numbers, and lets a line end before a letter. */
const SLASH = 10
const HYPHEN = 11
/** A line may end after one. */
const DASH = 12
const SPACE = 13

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

const asciiSigns: readonly (readonly [kind: number, signs: string])[] = [
  [LETTER, '#&*<=>@^_`~'],
  [DIGIT, '0123456789'],
  [CLINGING, '"\''],
  [OPENING, '([{'],
  [CLOSING, ')]'],
  [BRACE, '}'],
  [AMOUNT, '$%+\\'],
  [POINT, ',.:;'],
  [SLASH, '/'],
  [HYPHEN, '-'],
  [DASH, '!?|\t'],
  [SPACE, ' \n'],
]

/** By character. 0, or undefined, for those that it takes more to tell of. */
const kinds = new Uint8Array(0x2800)
for (const [first, last] of [[0x41, 0x5a], [0x61, 0x7a], ...letters]) {
  kinds.fill(LETTER, first, last! + 1)
}
for (const [kind, text] of [...asciiSigns, ...signs]) {
  for (const sign of text) kinds[sign.charCodeAt(0)] = kind
}

const allSigns = signs.map(([, text]) => text).join('')
const hyphen = 0x2d
const noBreakSpace = 0xa0
const allLetters = letters.map(([first, last]) => String.fromCharCode(first, hyphen, last)).join('')
/** Looks for one such character: matching the whole of a long text takes ten times as long. */
const unusualCharacter = new RegExp(`[^\\0-~${allLetters}${allSigns}]`)

/** Whether `mayBreakLatinPair` answers for all that the text consists of. */
export function isUsualLatinText(text: string): boolean {
  return !unusualCharacter.test(text)
}

/**
 * Whether a line may end before the offset. One of the two characters there is beyond ASCII. Undefined where it
 * takes more to tell.
 */
export function mayBreakLatinPair(text: string, offset: number): boolean | undefined {
  const first = kinds[text.charCodeAt(offset - 1)]!
  const second = kinds[text.charCodeAt(offset)]!
  if (!first || !second) return undefined
  if (first === CLINGING || first === OPENING || second > EM_DASH) return false
  if (first === HYPHEN) {
    const isFirst = beginsWord(text, offset - 1)
    return isFirst && second !== LETTER ? true : not(isFirst)
  }
  if (second === EM_DASH) return first !== EM_DASH
  if (first === DASH || first === EM_DASH) return true
  if (second === LETTER) return first === SLASH || first === BRACE
  if (first === LETTER || first === DIGIT || second === DIGIT) return false
  if (first === AMOUNT) return second === AMOUNT || not(beginsNumber(text, offset + 1))
  return second === OPENING || not(endsNumber(text, offset - 1))
}

const not = (answer: boolean | undefined) => (answer === undefined ? undefined : !answer)

/** Whether the hyphen there does, as in "-s". */
function beginsWord(text: string, offset: number): boolean | undefined {
  if (offset === 0) return true
  const before = text.charCodeAt(offset - 1)
  const kind = kinds[before]
  return kind ? kind === SPACE || before === noBreakSpace : undefined
}

/** Whether one stands there, such as "5" or ".5". */
function beginsNumber(text: string, offset: number): boolean | undefined {
  const at = kinds[text.charCodeAt(offset)] === POINT ? offset + 1 : offset
  if (at >= text.length) return false
  const kind = kinds[text.charCodeAt(at)]
  return kind ? kind === DIGIT : undefined
}

/** Whether one ends with the character there, as "1,5." or "5)" does. */
function endsNumber(text: string, offset: number): boolean | undefined {
  let at = offset
  let kind = kinds[text.charCodeAt(at)]
  if (kind === CLOSING || kind === BRACE) kind = kinds[text.charCodeAt(--at)]
  while (kind === POINT || kind === SLASH) kind = kinds[text.charCodeAt(--at)]
  if (at < 0) return false
  return kind ? kind === DIGIT : undefined
}
