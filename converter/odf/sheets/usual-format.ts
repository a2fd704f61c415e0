import { shortDateOf } from '#common/short-date.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** The number format that shows a value whose cell has none. Scripts often write what kind of value a cell has, but no format for it. */
export function findUsualFormat(
  attributes: XmlElement['attributes'],
  value: number,
): string | undefined {
  switch (attributes['office:value-type']) {
    case 'date':
      return shortDateOf() + (Number.isInteger(value) ? '' : ' h:mm')
    case 'time':
      return '[h]:mm:ss'
    case 'percentage':
      return `0${'.00'.slice(0, lengthOfDecimals(100 * value))}%`
    case 'currency':
      return currencyFormat(attributes['office:currency'])
    default:
      return undefined
  }
}

/** How many signs the decimals of a number take with their point. It has two at most: 3 signs for 0.25, 2 for 0.5. */
function lengthOfDecimals(value: number): number {
  const hundredths = Math.round(100 * value)
  if (hundredths % 100 === 0) return 0
  return hundredths % 10 === 0 ? 2 : 3
}

/** by the code of the currency: a sheet may have thousands of prices, and asking the browser takes long */
const currencyFormats = new Map<string, string>()

/** `code` is that of a currency, such as "EUR". */
function currencyFormat(code = ''): string {
  if (!/^[A-Z]{3}$/.test(code)) return '#,##0.00'
  const format = currencyFormats.get(code) ?? findCurrencyFormat(code)
  currencyFormats.set(code, format)
  return format
}

function findCurrencyFormat(code: string): string {
  const format = new Intl.NumberFormat(undefined, {
    style: 'currency',
    currency: code,
    currencyDisplay: 'narrowSymbol',
    // The zeros of the decimals become those of the code.
    numberingSystem: 'latn',
  })
  return format
    .formatToParts(0)
    .map(({ type, value }) => {
      if (type === 'integer') return '#,##0'
      if (type === 'decimal') return '.'
      return type === 'fraction' ? value : `"${value}"`
    })
    .join('')
}
