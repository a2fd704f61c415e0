import { writtenNumber } from '../numbering/written-number.ts'
import type { PageField } from './page-field.ts'
import { mostPages } from './page-number-look.ts'

/** Letters. Longer codes aren't computed. */
const longestCode = 500
/** Letters of what one page shows: it is stored for each of `mostPages`. */
const longestText = 100

/** `{PAGE}` and `{NUMPAGES}`, as codes have them where such fields stood */
interface PageNumbers {
  readonly page: number
  readonly pages: number
}

/**
 * What pages show of a field that reckons with their number ("= {PAGE} - 1") or chooses by it ("IF {PAGE} = 1 …").
 * Undefined for others: their stored result is shown. `format` is that of the numbers that a sum gives.
 */
export function computedPageField(code: string, format = 'decimal'): PageField | undefined {
  if (code.length > longestCode || !/\{(?:NUM)?PAGES?\}/.test(code)) return undefined
  const write = /^\s*=/.test(code) ? sumOf(code, format) : choiceOf(code)
  if (!write) return undefined
  const value = code.includes('{PAGE}') ? 'page' : 'pages'
  // How many pages there are isn't known yet: each is written as if others followed.
  const textOn = (page: number) =>
    write({ page, pages: value === 'pages' ? page : mostPages + 1 }).slice(0, longestText)
  const asksForLast = value === 'page' && code.includes('{NUMPAGES}')
  // Nor is the number of the last page. Codes only ask whether a page is the last one, or the first: 2 of 2 stands for any
  // last page of several.
  const last = asksForLast ? write({ page: 2, pages: 2 }).slice(0, longestText) : undefined
  return {
    value,
    // A getter, as only fields in headers and footers are asked for it.
    get signs() {
      return Array.from({ length: mostPages }, (_, index) => textOn(index + 1)).join('\n')
    },
    lastSign: last,
  }
}

type Write = (numbers: PageNumbers) => string

function sumOf(code: string, format: string): Write | undefined {
  const formula = code.replace(/^\s*=/, '').replace(/\\.*$/s, '')
  if (reckon(formula, { page: 1, pages: 1 }) === undefined) return undefined
  return numbers => writtenNumber(format, reckon(formula, numbers)!)
}

/** "IF {PAGE} > 1 "later" "first"", of which the last text may be missing */
const choice =
  /^\s*IF\s+"?([^\s"<>=]+)"?\s*(<>|[<>]=?|=)\s*"?([^\s"<>=]+)"?\s+("[^"]*"|\S+)(?:\s+("[^"]*"|[^\s\\]\S*))?/i

function choiceOf(code: string): Write | undefined {
  const [, left = '', sign = '', right = '', yes = '', no = ''] = choice.exec(code) ?? []
  const compare = comparisons.get(sign)
  const first = { page: 1, pages: 1 }
  if (!compare || [left, right].some(side => reckon(side, first) === undefined)) return undefined
  return numbers => {
    const isTrue = compare(reckon(left, numbers)!, reckon(right, numbers)!)
    return withNumbers((isTrue ? yes : no).replaceAll('"', ''), numbers)
  }
}

const comparisons = new Map<string, (left: number, right: number) => boolean>([
  ['=', (left, right) => left === right],
  ['<>', (left, right) => left !== right],
  ['<', (left, right) => left < right],
  ['<=', (left, right) => left <= right],
  ['>', (left, right) => left > right],
  ['>=', (left, right) => left >= right],
])

const withNumbers = (text: string, { page, pages }: PageNumbers): string =>
  text.replaceAll('{PAGE}', String(page)).replaceAll('{NUMPAGES}', String(pages))

/** The result of a formula that only adds, subtracts and multiplies numbers; undefined for any other. */
function reckon(formula: string, numbers: PageNumbers): number | undefined {
  const text = withNumbers(formula, numbers).replace(/\s+/g, '')
  if (!/^[+-]?\d+(?:[+*-]\d+)*$/.test(text)) return undefined
  const products = text.match(/[+-]?[^+-]+/g) ?? []
  return products.reduce((sum, product) => {
    return sum + product.split('*').reduce((result, factor) => result * Number(factor), 1)
  }, 0)
}
