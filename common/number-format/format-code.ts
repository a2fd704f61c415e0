import { BoundedCache } from '#common/bounded-cache.ts'
import { FormatSection } from './format-section.ts'
import type { NumberFormatLocale } from './number-format-locale.ts'
import type { TextFill } from './section-writer.ts'
import { splitSections } from './split-sections.ts'

/** A value as a cell shows it. */
export interface FormattedValue {
  /** the text */
  readonly v: string
  /** whether it shows a date without a time */
  readonly d: boolean
  /** the colour that the format asks for, in three or six hex digits */
  readonly c: string | null
  /** In formats of accounts, between the sign of the currency and the number. */
  readonly fill?: TextFill
  /** A number without a format of its own, which has fewer decimals in a narrow column. */
  readonly isGeneral?: boolean
}

const general = new FormatSection('General')

/** Formulas may make ever new ones. */
const codes = new BoundedCache<string, FormatCode>(2000)

/** The code, read once. Fails for one that can't be read. */
export function getFormatCode(text: string): FormatCode {
  const known = codes.get(text)
  if (known) return known
  const code = new FormatCode(text)
  codes.set(text, code)
  return code
}

export function forgetFormatCodes(): void {
  codes.clear()
}

/** A number format code: up to three sections for numbers, and one for texts. */
export class FormatCode {
  /**
   * How many sections are for numbers, at least 1. It is 4 where one for texts stands behind three of them. Kept for apps, as
   * nothing here reads it.
   */
  readonly sectionCount: number
  readonly posNumFmt: FormatSection
  readonly negNumFmt: FormatSection | null
  readonly zeroNumFmt: FormatSection | null
  readonly textFmt: FormatSection

  constructor(code: string) {
    const sections = splitSections(code).map(section => new FormatSection(section))
    if (sections.length > 4) throw new Error('Invalid number of section')
    const hasText = sections.length === 4 || sections.at(-1)!.containsAtSymbol()
    this.textFmt = (hasText && sections.pop()) || general
    const [positive = general, negative = null, zero = null] = sections
    this.posNumFmt = positive
    this.negNumFmt = negative
    this.zeroNumFmt = zero
    this.sectionCount = hasText && sections.length === 3 ? 4 : Math.max(sections.length, 1)
  }

  render(value: unknown, locale: NumberFormatLocale): FormattedValue {
    if (typeof value !== 'number') return show(this.textFmt, value, locale)
    if (value < 0 && this.#hasNegativeForm()) return show(this.negNumFmt!, -value, locale)
    const section = this.getApplicableFmt(value)
    if (value >= 0 || !section.isNumber()) return show(section, value, locale)
    const shown = show(section, -value, locale)
    return section.isForNegative() ? shown : addMinus(shown)
  }

  formatValue(value: unknown, locale: NumberFormatLocale): string {
    return this.render(value, locale).v
  }

  /** The section for a number that doesn't go to one made for negative ones. */
  getApplicableFmt(value: number): FormatSection {
    const { posNumFmt, negNumFmt, zeroNumFmt } = this
    if (!negNumFmt) return posNumFmt.isApplicable(value) ? posNumFmt : general
    if (!zeroNumFmt) {
      if (posNumFmt.hasCondition ? posNumFmt.checkCondition(value) : value >= 0) return posNumFmt
      return negNumFmt.isApplicable(value) ? negNumFmt : general
    }
    if (posNumFmt.hasCondition ? posNumFmt.checkCondition(value) : value > 0) return posNumFmt
    if (negNumFmt.hasCondition ? negNumFmt.checkCondition(value) : value < 0) return negNumFmt
    return zeroNumFmt
  }

  isDateTime(): boolean {
    return this.posNumFmt.isDateTime()
  }

  isDate(): boolean {
    return this.posNumFmt.isDate()
  }

  isTime(): boolean {
    return this.posNumFmt.isTime()
  }

  isDuration(): boolean {
    return this.posNumFmt.isDuration()
  }

  /** Whether the second section draws negative numbers with a sign of its own. */
  #hasNegativeForm(): boolean {
    const { posNumFmt, negNumFmt, zeroNumFmt } = this
    if (!negNumFmt || negNumFmt.hasCondition) return false
    // Of two sections, the second one is for whatever a condition of the first leaves, of either sign.
    return zeroNumFmt !== null || !posNumFmt.hasCondition
  }
}

function show(section: FormatSection, value: unknown, locale: NumberFormatLocale): FormattedValue {
  const { text, fill } = section.formatValue(value, locale)
  return {
    v: text,
    d: section.isDate(),
    c: section.color,
    ...(fill && { fill }),
    ...(typeof value === 'number' && section.isGeneral() && { isGeneral: true }),
  }
}

function addMinus(shown: FormattedValue): FormattedValue {
  const { v, fill } = shown
  return { ...shown, v: `-${v}`, ...(fill && { fill: { ...fill, at: fill.at + 1 } }) }
}
