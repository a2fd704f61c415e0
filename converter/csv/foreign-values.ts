import { isCode } from './number-or-code.ts'
import { toLatinDigits } from './other-digits.ts'

/*
 * Numbers, days and times as people of other countries write them. They stay texts, as they are written, but stand where
 * numbers do.
 */

const whole = /0|[1-9]\d*/.source
/** What has decimals or groups was counted. */
const counted = [
  // "12,50" and ".5"
  /(?:0|[1-9]\d*)?[.,]\d+/,
  // "1 234,50" and "1'200": the sign between the groups is the same, and another one before decimals.
  /[1-9]\d{0,2}([., '\u2019\u00a0\u2009\u202f])\d{3}(?:\1\d{3})*(?:(?!\1)[.,]\d+)?/,
  // "12,34,567", as in India
  /[1-9]\d?(?:,\d\d)+,\d{3}(?:\.\d+)?/,
]
  .map(({ source }) => source)
  .join('|')
/** How people write their own currency. Browsers know that only of the language that they are asked in. */
const currencyWords = 'kr\\.?|Rs\\.?|Fr\\.?|руб\\.?|грн\\.?|лв\\.?|zł|Kč|Ft|lei|TL|円|元|원'
const sign = `(?:[A-Z]{0,2}\\p{Sc}|${currencyWords})`
const code = '[A-Z]{3}'
/** Letters that stand for other things, too: "R 5" may be a road, and "TOP 10" a list. */
const currency = `(?:${sign}|${code}|RM?|Rp\\.?)`
const minus = '[-\\u2212]?'
const blank = '[ \\u00a0\\u2009\\u202f]?'

const amountForms: readonly string[] = [
  // Decimals and groups make any letters of a currency certain. "1,250.00 CR" has come in, "DR" and "DB" have gone out.
  `(?:${currency}${blank})?${minus}(?:${counted})(?:${blank}(?:%|${currency}|[CD][Rr]|DB))?`,
  // Before a whole number, letters may be a name ("TOP 10"), so only sure signs count. Behind the number they are a currency.
  `(?:${sign}|%)${blank}${minus}(?:${whole})`,
  `(?:${whole})${blank}(?:%|${currency})`,
  // Dashes for no cents: "5,- €", "12.–", "25:-".
  `(?:${currency}${blank})?(?:${whole})[.,:][-\\u2013\\u2014]{1,2}(?:${blank}${currency})?`,
]
const amount = new RegExp(
  `^(?:${[
    // Accountants have losses in parentheses, or with a minus behind them.
    `[-+\\u2212\\u2013\\u00b1(]?(?:${amountForms.join('|')})[-)]?`,
    // A difference. With more digits it is a telephone: "+4930123456".
    '[+\\u2212][1-9]\\d{0,5}',
    '\\([1-9]\\d{0,5}\\)',
  ].join('|')})$`,
  'u',
)

const day = /\d{4}([-./])\d{1,2}\1\d{1,2}\.?|\d{1,2}([-./])\d{1,2}\2\d{4}\.?/.source
/** A time of day, or a duration */
const time = /\d{1,4}:[0-5]\d(?::[0-5]\d)?(?:[.,]\d+)?(?: ?[AP]M)?/.source
const zone = /(?: ?(?:Z|UTC|[-+]\d\d(?::?\d\d)?))?/.source
const dayOrTime = new RegExp(`^(?:(?:${day})(?:(?:T|,? )${time}${zone})?|[-+\u2212]?${time})$`, 'i')

const wholeNumber = /^-?(?:0|[1-9]\d*)$/
/** The code of the first character, an Arabic zero, that is a digit of another script */
const firstOther = 0x660

/** Longer texts are none of these. */
const mostSigns = 40

let currencyCodes: ReadonlySet<string> | undefined

/** Such as "1 234,50 €" and "CHF 1'200" */
export function isForeignAmount(text: string): boolean {
  if (text.length > mostSigns || !amount.test(text)) return false
  const letters = /[A-Z]{3}/.exec(text)?.[0]
  if (!letters) return true
  currencyCodes ??= new Set(Intl.supportedValuesOf('currency'))
  return currencyCodes.has(letters)
}

/** A number, day or time such as "१,२३,४५६.००", "০৫/০৩/২০২৬" and "９８０円" */
export function isInOtherDigits(text: string): boolean {
  // Such a text ends with one of these digits, or with the name of a currency in that script.
  if (text.length > mostSigns || text.charCodeAt(text.length - 1) < firstOther) return false
  const latin = toLatinDigits(text)
  if (latin === text) return false
  if (wholeNumber.test(latin)) return !isCode(latin)
  return isForeignAmount(latin) || isForeignTime(latin)
}

/** Such as "31.12.2026 18:05", "8:05 AM" and "27:10" */
export function isForeignTime(text: string): boolean {
  return text.length <= mostSigns && dayOrTime.test(text)
}
