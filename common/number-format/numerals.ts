/** The digits that a language writes numbers with, where they aren't the usual ones. */
export interface Numerals {
  /** One sign for each digit, as in a year or the number of an account. */
  spell(text: string): string
  /** As it is read out, with signs for tens, hundreds and so on, where the language has them. */
  count(text: string): string
  /** Like `count`, for days and months, which have "ten" where amounts have "one ten". */
  countDays(text: string): string
}

interface CountingSigns {
  /** from 0 to 9 */
  readonly digits: string
  /** ten, a hundred, a thousand */
  readonly places: string
  /** ten thousand and its powers */
  readonly myriads: string
  /** A zero stands for places that are left out between others. */
  readonly showsGaps: boolean
  /** "One hundred", not "hundred". */
  readonly saysOne: boolean
}

const usual = { digits: '〇一二三四五六七八九', places: '十百千' }
const chinese = { showsGaps: true, saysOne: true }
const japanese = { showsGaps: false, saysOne: false }
const korean = { showsGaps: false, saysOne: true }

/** By the names that language tags have for them. Only "kore" is a name of our own. Those in "…fin" are for amounts on cheques. */
const counting: ReadonlyMap<string, CountingSigns> = new Map([
  ['hans', { ...usual, myriads: '万亿兆', ...chinese }],
  ['hansfin', { digits: '零壹贰叁肆伍陆柒捌玖', places: '拾佰仟', myriads: '万亿兆', ...chinese }],
  ['hant', { ...usual, myriads: '萬億兆', ...chinese }],
  ['hantfin', { digits: '零壹貳參肆伍陸柒捌玖', places: '拾佰仟', myriads: '萬億兆', ...chinese }],
  ['jpan', { ...usual, myriads: '万億兆', ...japanese }],
  [
    'jpanfin',
    {
      digits: '〇壱弐参四伍六七八九',
      places: '拾百阡',
      myriads: '萬億兆',
      ...japanese,
      saysOne: true,
    },
  ],
  ['kore', { digits: '영일이삼사오육칠팔구', places: '십백천', myriads: '만억조', ...korean }],
])

/** More digits than these have no sign for their place. */
const longestCount = 16

/** The numerals that a language tag asks for, as "thai" in "th-u-nu-thai". */
export function numeralsOf(tag: string | null): Numerals | null {
  const name = /-u-(?:.*-)?nu-([a-z]{3,8})/i.exec(tag ?? '')?.[1]?.toLowerCase()
  if (!name) return null
  const signs = counting.get(name)
  const digits = signs?.digits ?? digitsOf(name)
  const spell = (text: string) => text.replace(/\d/g, digit => digits[Number(digit)]!)
  if (!signs) return { spell, count: spell, countDays: spell }
  const count = (text: string) =>
    text.replace(/(\d+)(\.\d+)?/, (_, whole: string, fraction = '') =>
      whole.length > longestCount || /^0./.test(whole)
        ? spell(whole + fraction)
        : countOut(whole, signs) + spell(fraction),
    )
  return { spell, count, countDays: text => count(text).replace(/^一十/, '十') }
}

/** The browser knows those of all scripts. */
function digitsOf(name: string): readonly string[] {
  const format = new Intl.NumberFormat(`en-u-nu-${name}`, { useGrouping: false })
  return Array.from({ length: 10 }, (_, digit) => format.format(digit))
}

function countOut(number: string, signs: CountingSigns): string {
  const { digits, places, myriads, showsGaps, saysOne } = signs
  let text = ''
  // Whether a zero was left out right before this digit, and whether the myriad has another digit than zeros.
  let hasGap = false
  let isFilled = false
  for (const [at, digit] of [...number].entries()) {
    const place = number.length - 1 - at
    const [inMyriad, myriad] = [place % 4, Math.floor(place / 4)]
    if (digit === '0') {
      hasGap = true
    } else {
      if (hasGap && showsGaps) text += digits[0]
      const isSaid = digit !== '1' || inMyriad === 0 || saysOne
      text += (isSaid ? digits[Number(digit)]! : '') + (places[inMyriad - 1] ?? '')
      hasGap = false
      isFilled = true
    }
    if (inMyriad > 0 || !isFilled) continue
    text += myriads[myriad - 1] ?? ''
    hasGap = false
    isFilled = false
  }
  return text || digits[0]!
}
