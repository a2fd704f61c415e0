import type { OdfStyles } from '../odf-styles.ts'

/** What countries write beside their prices. */
const currencySymbols: readonly (readonly [symbol: string, countries: string])[] = [
  ['$', 'US CA AU NZ MX AR CL CO HK SG TW'],
  ['£', 'GB'],
  ['¥', 'JP CN'],
  ['₹', 'IN'],
  ['₩', 'KR'],
  ['₽', 'RU'],
  ['₺', 'TR'],
  ['₪', 'IL'],
  ['₴', 'UA'],
  ['฿', 'TH'],
  ['₫', 'VN'],
  ['R$', 'BR'],
  ['R', 'ZA'],
  ['CHF', 'CH LI'],
  ['kr', 'SE NO DK IS'],
  ['zł', 'PL'],
  ['Kč', 'CZ'],
  ['Ft', 'HU'],
  ['€', 'AT BE BG CY DE EE ES FI FR GR HR IE IT LT LU LV MT NL PT SI SK'],
]

/** A format may leave its currency to the country of the document. */
export function usualSymbol(country: string | undefined, styles: OdfStyles): string {
  const own = country ?? styles.propertiesOf('table-cell', undefined).get('fo:country')
  return currencySymbols.find(([, countries]) => own && countries.includes(own))?.[0] ?? ''
}
