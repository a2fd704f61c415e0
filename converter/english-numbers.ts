/*
 * Numbers as words and with the endings of English, as the lists of office files count.
 */

const units =
  'zero one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen eighteen nineteen'.split(
    ' ',
  )
/**
 * Looked up by the tens digit. The dashes hold places 0 and 1, which are never read, as numbers
 * below 20 come from `units`.
 */
const tens = '- - twenty thirty forty fifty sixty seventy eighty ninety'.split(' ')

const ordinals = new Map([
  ['one', 'first'],
  ['two', 'second'],
  ['three', 'third'],
  ['five', 'fifth'],
  ['eight', 'eighth'],
  ['nine', 'ninth'],
  ['twelve', 'twelfth'],
])

/** "21st" */
export function ordinalNumber(number: number): string {
  // The tens digit decides: 111 gives 11, then 1, so it ends in "th", while 121 gives 2 and ends
  // in "st".
  const isTeen = Math.floor(number / 10) % 10 === 1
  const ending = isTeen ? undefined : ['th', 'st', 'nd', 'rd'][number % 10]
  return `${number}${ending ?? 'th'}`
}

/** "Twenty-one", for whole numbers below a million */
export function cardinalText(number: number): string {
  return withCapital(inWords(number))
}

/** "Twenty-first" */
export function ordinalText(number: number): string {
  // Only the last word changes, as the match stops at a hyphen or space: "twenty-one" becomes
  // "twenty-first", and "twenty" becomes "twentieth" by way of "twentie".
  const text = inWords(number).replace(/[a-z]+$/, last => {
    return ordinals.get(last) ?? `${last.replace(/y$/, 'ie')}th`
  })
  return withCapital(text)
}

function inWords(number: number): string {
  if (number < 20) return units[number]!
  if (number < 100) return joined(tens[Math.floor(number / 10)]!, '-', number % 10)
  if (number < 1000) return joined(`${units[Math.floor(number / 100)]} hundred`, ' ', number % 100)
  return joined(`${inWords(Math.floor(number / 1000))} thousand`, ' ', number % 1000)
}

/**
 * A rest of 0 is left out, so 40 is "forty" and "zero" appears for 0 alone.
 */
const joined = (text: string, separator: string, rest: number): string =>
  rest === 0 ? text : text + separator + inWords(rest)

const withCapital = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1)
