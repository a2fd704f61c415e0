/*
 * Texts of Latin, Greek or Cyrillic letters and usual punctuation need none of Unicode's tables to know where a
 * line may end. That is most texts.
 */

/** A letter, or a sign that holds to its neighbours as one. */
const asLetter = 1
const digit = 2
/** A sign that belongs to the number beside it. */
const amount = 3
const opening = 4
/** A line may end on both sides. */
const emDash = 5

// No line ends before one of these: `mayBreakLatinPair` tells them by their numbers, which are above that of `emDash`.

const clinging = 6
const closing = 7
/** Closes as well, but lets a line end before a letter. */
const brace = 8
/** Stands within numbers, and close to the letters around it. */
const point = 9
/** Stands within numbers, and lets a line end before a letter. */
const slash = 10
const joiningHyphen = 11
/** A line may end after one. */
const dash = 12
const space = 13

/** Beyond ASCII. From the first character to the last. */
const letters: readonly (readonly [first: number, last: number])[] = [
  [0xc0, 0x24f],
  [0x388, 0x481],
  [0x48a, 0x52f],
]

/** What else stands among such letters, by kind. */
const signs: readonly (readonly [kind: number, signs: string])[] = [
  [asLetter, 'ªº¹²³¼½¾§µ©®™←↑→↓√≈≠≤≥•●○◦■□▪►♦☐☑☒➢✓✔'],
  // The last one joins words, and markers of lists to their text.
  [clinging, '‘’“”«»\u00a0\u2060'],
  [opening, '¿¡„‚'],
  [amount, '€£¥°±−№'],
  // The spaces stand before markers of lists, and in formulas.
  [dash, '–…\u2002\u2003\u2004\u2005\u2006\u2009'],
  [emDash, '—'],
  [point, '·'],
]

const asciiSigns: readonly (readonly [kind: number, signs: string])[] = [
  [asLetter, '#&*<=>@^_`~'],
  [digit, '0123456789'],
  [clinging, '"\''],
  [opening, '([{'],
  [closing, ')]'],
  [brace, '}'],
  [amount, '$%+\\'],
  [point, ',.:;'],
  [slash, '/'],
  [joiningHyphen, '-'],
  [dash, '!?|\t'],
  [space, ' \n'],
]

/** By character. 0, or undefined, for those that take Unicode's tables. */
const kinds = new Uint8Array(0x2800)
for (const [first, last] of [[0x41, 0x5a], [0x61, 0x7a], ...letters]) {
  kinds.fill(asLetter, first, last! + 1)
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
 * Whether a line may end before the offset. Undefined where that takes Unicode's tables. At least one of the two
 * characters there has to be beyond ASCII: other pairs have rules of their own (`mayBreakAsciiPair`).
 */
export function mayBreakLatinPair(text: string, offset: number): boolean | undefined {
  const first = kinds[text.charCodeAt(offset - 1)]!
  const second = kinds[text.charCodeAt(offset)]!
  if (!first || !second) return undefined
  if (first === clinging || first === opening || second > emDash) return false
  if (first === joiningHyphen) {
    // A line may end after it, but not where a word begins with it and goes on with a letter.
    const isFirst = beginsWord(text, offset - 1)
    return isFirst && second !== asLetter ? true : not(isFirst)
  }
  if (second === emDash) return first !== emDash
  if (first === dash || first === emDash) return true
  if (second === asLetter) return first === slash || first === brace
  // From here on, the second one is a digit, the sign of an amount or an opening sign. "5€", "№5" and "a„" stay whole.
  if (first === asLetter || first === digit || second === digit) return false
  // So does "€(5", but not "€(a".
  if (first === amount) return second === amount || not(beginsNumber(text, offset + 1))
  // And so does "5)€", but not "a)€".
  return second === opening || not(endsNumber(text, offset - 1))
}

const not = (answer: boolean | undefined) => (answer === undefined ? undefined : !answer)

/** Whether a word begins with the hyphen at the offset, as in "-s". */
function beginsWord(text: string, offset: number): boolean | undefined {
  if (offset === 0) return true
  const before = text.charCodeAt(offset - 1)
  const kind = kinds[before]
  return kind ? kind === space || before === noBreakSpace : undefined
}

/** Whether a number begins at the offset, such as "5" or ".5". */
function beginsNumber(text: string, offset: number): boolean | undefined {
  const at = kinds[text.charCodeAt(offset)] === point ? offset + 1 : offset
  if (at >= text.length) return false
  const kind = kinds[text.charCodeAt(at)]
  return kind ? kind === digit : undefined
}

/** Whether a number ends with the character at the offset, as "1,5." or "5)" does. */
function endsNumber(text: string, offset: number): boolean | undefined {
  let at = offset
  let kind = kinds[text.charCodeAt(at)]
  if (kind === closing || kind === brace) kind = kinds[text.charCodeAt(--at)]
  while (kind === point || kind === slash) kind = kinds[text.charCodeAt(--at)]
  if (at < 0) return false
  return kind ? kind === digit : undefined
}
