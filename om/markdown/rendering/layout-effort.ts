// How much work markup makes for the browser that lays it out

/** Of those that take longer than others */
const weights = new Map([
  ['img', 4],
  ['ruby', 4],
  ['svg', 4],
])
/** For an item with a number of its own the browser counts all the others again. */
const numberedItemWeight = 10
/** Most fields have elements within them, up to some forty for the parts of a date. A check box has none. */
const fieldWeight = 40

/**
 * Places at which the browser begins a new run of text: tabs, line ends, words that are read from the right, letters of
 * scripts whose words it has to look up, and rare ones, for which it looks through the fonts.
 */
const turns =
  /[\t-\f\u2028\u2029\u0e00-\u0eff\u1000-\u109f\u1780-\u17ff\ud800-\udbff]|[\u0590-\u08ff]+/g
/** Characters that take the browser as long as one such place */
const turnLength = 20
/** A shorter text has too few of them to count. */
const longText = 10_000

/** How many usual elements take as long as this one. */
export function weightOf(name: string, { type, value }: Readonly<Record<string, string>>): number {
  if (name === 'li' && value !== undefined) return numberedItemWeight
  if (name === 'input' && type !== 'checkbox') return fieldWeight
  return weights.get(name) ?? 1
}

/** How much of the time that the browser takes for the text is due to its length. */
export function plainShare(text: string): number {
  if (text.length < longText) return 1
  const turnCount = text.match(turns)?.length ?? 0
  return text.length / (text.length + turnCount * turnLength)
}
