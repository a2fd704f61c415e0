import { toLatinDigits } from './other-digits.ts'

/*
 * Amounts, days and times as the people of any country write them. They stay as they are written, and stand where
 * numbers do.
 */

/** Between groups, or before the last digits. Not beginning with 0, as names and codes may. */
const digits =
  /(?:0|[1-9]\d*)?[.,]\d+|[1-9]\d{0,2}([., '\u2019\u00a0\u2009\u202f])\d{3}(?:\1\d{3})*(?:(?!\1)[.,]\d+)?|[1-9]\d?(?:,\d\d)+,\d{3}(?:\.\d+)?/
    .source
const plainDigits = /0|[1-9]\d*/.source
const sign = /(?:[A-Z]{0,2}\p{Sc}|(?:kr|Rs|Fr|руб|грн|лв)\.?|zł|Kč|Ft|lei|TL|円|元|원)/u.source
/** "R$", "€", "PLN". Letters such as "R" aren't certain without decimals or thousands: "R 5" may be a road. */
const currency = `(?:${sign}|[A-Z]{3}|RM?|Rp\\.?)`
/** "1,250.00 CR" has come in. */
const wayOfMoney = '[CD][Rr]|DB'
const blank = '[ \\u00a0\\u2009\\u202f]?'
const forms = [
  `(?:${currency}${blank})?[-\u2212]?(?:${digits})(?:${blank}(?:%|${currency}|${wayOfMoney}))?`,
  // "TOP 10" is no amount of money.
  `(?:${sign}|%)${blank}[-\u2212]?(?:${plainDigits})|(?:${plainDigits})${blank}(?:%|${currency})`,
  // "5,- €", "12.–", "25:-"
  `(?:${currency}${blank})?(?:${plainDigits})[.,:][-\u2013\u2014]{1,2}(?:${blank}${currency})?`,
  '\\d(?:[.,]\\d+[eE][-+]?|[eE][-+])\\d+',
]
const amount = new RegExp(
  `^(?:[-+\u2212\u2013\u00b1(]?(?:${forms.join('|')})[-)]?|[+\u2212][1-9]\\d{0,5}|\\([1-9]\\d{0,5}\\))$`,
  'u',
)

const day = /\d{4}([-./])\d{1,2}\1\d{1,2}\.?|\d{1,2}([-./])\d{1,2}\2\d{4}\.?/.source
/** of a day, or counted */
const time = /\d{1,4}:[0-5]\d(?::[0-5]\d)?(?:[.,]\d+)?(?: ?[AP]M)?/.source
const zone = /(?: ?(?:Z|UTC|[-+]\d\d(?::?\d\d)?))?/.source
const dayOrTime = new RegExp(`^(?:(?:${day})(?:(?:T|,? )${time}${zone})?|[-+\u2212]?${time})$`, 'i')

const wholeNumber = /^-?(?:0|[1-9]\d{0,14})$/
/** No script has digits of its own before this one. */
const firstOther = 0x660

/** Longer texts are none of these. */
const mostSigns = 40

let currencyCodes: ReadonlySet<string> | undefined

/** Such as "1 234,50 €" and "CHF 1'200" */
export function isForeignAmount(text: string): boolean {
  if (text.length > mostSigns || !amount.test(text)) return false
  const code = /[A-Z]{3}/.exec(text)?.[0]
  if (!code) return true
  currencyCodes ??= new Set(Intl.supportedValuesOf('currency'))
  return currencyCodes.has(code)
}

/** A number, day or time such as "१,२३,४५६.००", "০৫/০৩/২০২৬" and "９８０円" */
export function isInOtherDigits(text: string): boolean {
  // Its last letter is such a digit, or the name of a currency there.
  if (text.length > mostSigns || text.charCodeAt(text.length - 1) < firstOther) return false
  const latin = toLatinDigits(text)
  if (latin === text) return false
  return wholeNumber.test(latin) || isForeignAmount(latin) || isForeignTime(latin)
}

/** Such as "31.12.2026 18:05", "8:05 AM" and "27:10" */
export function isForeignTime(text: string): boolean {
  return text.length <= mostSigns && dayOrTime.test(text)
}
