import { clamp } from 'es-toolkit'
import { writtenNumber } from '../numbering/written-number.ts'
import { wholeNumber } from '../property-values.ts'
import { levelCount } from '../text-limits.ts'

/** Where a paragraph stands in its text, as far as the numbers in it depend on that. */
export interface ClauseLevel {
  /** of a heading, from 0 */
  readonly heading?: number
  /** of its own number, from 0 */
  readonly item?: number
}

/** How each level is written: "%" stands for its number. */
type Look = readonly (readonly [text: string, format: string])[]

/** Of `LISTNUM` fields, but for those in the lists "OutlineDefault" and "LegalDefault" */
const plain: Look = [
  ['%)', 'decimal'],
  ['%)', 'lowerLetter'],
  ['%)', 'lowerRoman'],
  ['(%)', 'decimal'],
  ['(%)', 'lowerLetter'],
  ['(%)', 'lowerRoman'],
  ['%.', 'decimal'],
  ['%.', 'lowerLetter'],
  ['%.', 'lowerRoman'],
]

/** Of `AUTONUMOUT` fields, and of `LISTNUM` fields in the list "OutlineDefault" */
const outline: Look = [
  ['%.', 'upperRoman'],
  ['%.', 'upperLetter'],
  ['%.', 'decimal'],
  ['%)', 'lowerLetter'],
  ['(%)', 'decimal'],
  ['(%)', 'lowerLetter'],
  ['(%)', 'lowerRoman'],
  ['(%)', 'lowerLetter'],
  ['(%)', 'lowerRoman'],
]

/** Contracts have a list or two. */
const mostRows = 50
/** In Roman numerals, higher ones are long. */
const highestNumber = 9999

/** Numbers that contracts have as fields: word processors count them and store none. */
export class ClauseNumbers {
  /**
   * By kind or list, the last number of each level, or undefined for one that has had none. Body text counts as the level
   * below all headings.
   */
  readonly #rows = new Map<string, (number | undefined)[]>()

  /** Undefined for other fields. `words` are those of the field's code, of which one may name a format. */
  next(words: readonly string[], level: ClauseLevel, format = 'decimal'): string | undefined {
    const kind = words[0]?.toUpperCase()
    if (kind === 'LISTNUM') return this.#nextInList(words, level)
    if (kind !== 'AUTONUM' && kind !== 'AUTONUMLGL' && kind !== 'AUTONUMOUT') return undefined
    const depth = clamp(level.heading ?? levelCount, 0, levelCount)
    const numbers = this.#count(kind, depth)
    if (kind === 'AUTONUMOUT') return write(outline, depth, numbers)
    // "\s" names the sign behind a number, and "\e" leaves it out at the end.
    const separator = switchValue(words, '\\s')?.[0] ?? '.'
    if (kind === 'AUTONUM') return `${writtenNumber(format, numbers[depth] ?? 1)}${separator}`
    return `${legal(numbers, separator)}${words.includes('\\e') ? '' : separator}`
  }

  /** Clauses in a numbered paragraph are one level below its own number, and begin anew with it. */
  #nextInList(words: readonly string[], { item }: ClauseLevel): string {
    const name = (words[1]?.startsWith('\\') ? undefined : words[1]?.toUpperCase()) ?? ''
    const usual = item === undefined ? 0 : item + 1
    // "\l" names the level, from 1, and "\s" the number to begin with.
    const given = wholeNumber(switchValue(words, '\\l'))
    const depth = clamp(given === undefined ? usual : given - 1, 0, levelCount - 1)
    const numbers = this.#count(`list ${name}`, depth, wholeNumber(switchValue(words, '\\s')))
    if (name === 'LEGALDEFAULT') return `${legal(numbers, '.')}.`
    return write(name === 'OUTLINEDEFAULT' ? outline : plain, depth, numbers)
  }

  /** The text goes on in a paragraph with a number of its own. */
  beginItem({ item }: ClauseLevel): void {
    if (item === undefined) return
    for (const [name, numbers] of this.#rows) {
      if (name.startsWith('list ')) numbers.length = Math.min(numbers.length, item + 1)
    }
  }

  #count(name: string, depth: number, start?: number): readonly (number | undefined)[] {
    // Lists beyond `mostRows` count together.
    const row = this.#rows.has(name) || this.#rows.size < mostRows ? name : ''
    const numbers = this.#rows.get(row) ?? []
    this.#rows.set(row, numbers)
    // Lower levels begin anew.
    numbers.length = Math.min(numbers.length, depth + 1)
    numbers[depth] = Math.min(start ?? (numbers[depth] ?? 0) + 1, highestNumber)
    return numbers
  }
}

function write(look: Look, depth: number, numbers: readonly (number | undefined)[]): string {
  const [text, format] = look[Math.min(depth, look.length - 1)]!
  return text.replace('%', writtenNumber(format, numbers[depth] ?? 1))
}

/** The numbers of all levels, "2.1.3" say. A level that has had none is left out. */
const legal = (numbers: readonly (number | undefined)[], separator: string): string =>
  numbers.filter(number => number !== undefined).join(separator)

function switchValue(words: readonly string[], name: string): string | undefined {
  const at = words.indexOf(name)
  return at < 0 ? undefined : words[at + 1]
}
