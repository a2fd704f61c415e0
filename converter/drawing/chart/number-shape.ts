import type { NumberShape } from './chart-json.ts'
import { longestCode } from './format-category.ts'

/** what stands for itself in a format, what it leaves out, and the digits */
const tokens =
  /"([^"]*)"|\\(.)|\[\$([^\]-]*)[^\]]*\]|\[[^\]]*\]|_.|\*.|([#0?][#0?.,]*|\.[#0?]+)|;|./gsu
/** after the digits of a number that is written as a power of ten */
const powerOfTen = /([#0?])E[+-](0+)/gi
/** dates, fractions and texts, which charts hardly show */
const unknownParts = /[ymdhsge@/]/i

interface Section {
  digits?: string
  before: string
  after: string
  isShare?: boolean
}

/**
 * What a number format makes of numbers, as far as charts need it. Undefined for "General" and for dates
 * and other formats that don't just write the number out.
 */
export function readNumberShape(code: string | undefined): NumberShape | undefined {
  if (!code || /^general$/i.test(code)) return undefined
  const given = code.slice(0, longestCode).replace(/general/gi, '0.##########')
  const [power] = given.matchAll(powerOfTen)
  const exponent = power?.[2]?.length
  const written = given.replace(powerOfTen, '$1')
  const sections: Section[] = [{ before: '', after: '' }]
  for (const [token, quoted, escaped, currency, digits] of written.matchAll(tokens)) {
    const section = sections.at(-1)!
    const text = quoted ?? escaped ?? currency
    if (text !== undefined) addText(section, text)
    else if (digits) {
      if (section.digits) return undefined
      section.digits = digits
    } else if (token === ';') sections.push({ before: '', after: '' })
    else if (token.length > 1) continue
    else if (unknownParts.test(token)) return undefined
    else {
      if (token === '%') section.isShare = true
      addText(section, token)
    }
  }
  const [positive, negative, zero] = sections
  // A first section without digits hides the numbers, or is one for texts.
  if (!positive || !(positive.digits || (negative && !positive.before))) return undefined
  const { digits = '' } = positive
  const [, decimals = ''] = digits.replace(/,/g, '').split('.')
  const thousands = /,*$/.exec(digits)![0].length
  const factor = (positive.isShare ? 100 : 1) / 1000 ** thousands
  return {
    decimals: [decimals.replace(/[#?]/g, '').length, decimals.length],
    isGrouped: /[#0?],+[#0?]/.test(digits) || undefined,
    factor: factor === 1 ? undefined : factor,
    exponent,
    positive: around(positive),
    negative: negative && around(negative),
    zero: zero && around(zero),
  }
}

function addText(section: Section, text: string): void {
  if (section.digits) section.after += text
  else section.before += text
}

/** An empty section hides its numbers. */
function around({ digits, before, after }: Section): [string, string] | null {
  return digits || before ? [before, after] : null
}
