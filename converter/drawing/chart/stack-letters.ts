import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'

/** lines; a longer stack has no room beside a chart */
const longestStack = 20
/** Letters of a word that stays in one line of the stack, such as "kWh": a longer one would make it too wide. */
const longestWord = 3

/** Signs that have another form in lines which run down. */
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
 * Puts East Asian letters below each other, by line breaks: charts have no vertical text. Short words among them stay
 * together. Undefined for texts that are better turned as a whole.
 */
export function stackLetters(text: string): string | undefined {
  const letters = text.split(eastAsianLetters).flatMap((part, i) => {
    // `split` puts what the expression's group matches between the other parts.
    const isEastAsian = i % 2 === 1
    return isEastAsian ? [...part] : part.split(/(?<=[() -])|(?=[() -])/)
  })
  const stacked = letters.filter(letter => letter !== '').map(each => lyingSigns.get(each) ?? each)
  const hasRoom = stacked.length <= longestStack
  const isShort = hasRoom && stacked.every(({ length }) => length <= longestWord)
  return isShort && eastAsianLetters.test(text) ? stacked.join('\n') : undefined
}
