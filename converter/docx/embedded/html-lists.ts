import { writtenNumber } from '../numbering/written-number.ts'
import { wholeNumber } from '../property-values.ts'
import type { Attributes, Css } from './html-types.ts'

interface OpenList {
  /** the number of its last item; undefined where items have bullets */
  readonly last?: number
  readonly format?: string | undefined
}

/** As attributes and style sheets name them */
const numberFormats: ReadonlyMap<string, string> = new Map([
  ['a', 'lowerLetter'],
  ['A', 'upperLetter'],
  ['i', 'lowerRoman'],
  ['I', 'upperRoman'],
  ['lower-alpha', 'lowerLetter'],
  ['upper-alpha', 'upperLetter'],
  ['lower-latin', 'lowerLetter'],
  ['upper-latin', 'upperLetter'],
  ['lower-roman', 'lowerRoman'],
  ['upper-roman', 'upperRoman'],
])

/** The lists that are open at one place of a page, and what stands before their items. */
export class HtmlLists {
  readonly #open: OpenList[] = []

  get isInList(): boolean {
    return this.#open.length > 0
  }

  begin(name: 'ul' | 'ol', { type = '', start }: Attributes, css: Css): void {
    const format = numberFormats.get(css.get('list-style-type') ?? type)
    this.#open.push(name === 'ul' ? {} : { last: (wholeNumber(start) ?? 1) - 1, format })
  }

  end(): void {
    this.#open.pop()
  }

  /** "2." or "•" */
  nextMarker(): string {
    const { last, format = 'decimal' } = this.#open.at(-1) ?? {}
    if (last === undefined) return '•'
    this.#open[this.#open.length - 1] = { last: last + 1, format }
    return `${writtenNumber(format, last + 1)}.`
  }
}
