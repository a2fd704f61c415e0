import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'

/** Letters: longer ones have no room above each other, and would be hard to read. */
const [longestStack, longestWord] = [20, 3]

/** Signs that lie on their side in lines which run down. */
const lyingSigns: ReadonlyMap<string, string> = new Map([
  ['(', '︵'],
  [')', '︶'],
  ['（', '︵'],
  ['）', '︶'],
  ['「', '﹁'],
  ['」', '﹂'],
  ['『', '﹃'],
  ['』', '﹄'],
  ['【', '︻'],
  ['】', '︼'],
  ['《', '︽'],
  ['》', '︾'],
  ['〈', '︿'],
  ['〉', '﹀'],
  ['-', '︱'],
  ['—', '︱'],
  ['ー', '︱'],
  ['－', '︱'],
])

/**
 * East Asian letters below each other, for which charts have no other way; undefined for texts that are better turned as
 * a whole. Short words between them stay together.
 */
export function stackLetters(text: string): string | undefined {
  const letters = text.split(eastAsianLetters).flatMap((part, i) => {
    const isEastAsian = i % 2 === 1
    return isEastAsian ? [...part] : part.split(/(?<=[() -])|(?=[() -])/)
  })
  const stacked = letters.filter(letter => letter !== '').map(each => lyingSigns.get(each) ?? each)
  const hasRoom = stacked.length <= longestStack
  const isShort = hasRoom && stacked.every(({ length }) => length <= longestWord)
  return isShort && eastAsianLetters.test(text) ? stacked.join('\n') : undefined
}
