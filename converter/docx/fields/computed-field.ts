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
  if (code.length > longestCode || !/\{(?:PAGE|NUMPAGES)\}/.test(code)) return undefined
  const write = /^\s*=/.test(code) ? sumOf(code, format) : choiceOf(code)
  if (!write) return undefined
  const textOn = (page: number, pages: number) => write({ page, pages }).slice(0, longestText)
  const signsBy = (textOf: (page: number) => string) =>
    Array.from({ length: mostPages }, (_, index) => textOf(index + 1)).join('\n')
  // Getters, as only fields in headers and footers are asked for their signs.
  if (!code.includes('{PAGE}')) {
    return {
      value: 'pages',
      get signs() {
        return signsBy(pages => textOn(pages, pages))
      },
    }
  }
  // How many pages there are isn't known yet: each is written as if others followed. So codes may ask whether a page is the
  // last one, but not show how many there are, nor the number of the last.
  const usual = textOn(2, manyPages)
  const last = textOn(2, 2)
  const showsCount = [1, 2].some(page => textOn(page, manyPages) !== textOn(page, manyPages + 1))
  if (showsCount || (last !== usual && last !== textOn(3, 3))) return undefined
  const lastSign = last === usual ? undefined : last
  const only = textOn(1, 1)
  return {
    value: 'page',
    get signs() {
      return signsBy(page => textOn(page, manyPages))
    },
    lastSign,
    onlySign: only === (lastSign ?? textOn(1, manyPages)) ? undefined : only,
  }
}

/** more than any text has */
const manyPages = mostPages + 1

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
