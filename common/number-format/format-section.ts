import { type FormatCondition, type FormatToken, readSection } from './format-tokens.ts'
import { formatGeneral } from './general-format.ts'
import type { NumberFormatLocale } from './number-format-locale.ts'
import { type SectionText, SectionWriter } from './section-writer.ts'

const FormatType = { TEXT: 0, NUMBER: 1, DATETIME: 2 } as const

type FormatType = (typeof FormatType)[keyof typeof FormatType]

/** What a section shows of dates. One with a date and a time has neither `isDate` nor `isTime`. */
export interface DateInfo {
  /** digits behind the point of seconds, at most 3 */
  readonly ss0: number
  readonly isDate: boolean
  readonly isTime: boolean
  readonly isDuration: boolean
}

const comparisons: ReadonlyMap<string, (value: number, operand: number) => boolean> = new Map([
  ['=', (value, operand) => value === operand],
  ['>', (value, operand) => value > operand],
  ['<', (value, operand) => value < operand],
  ['<>', (value, operand) => value !== operand],
  ['>=', (value, operand) => value >= operand],
  ['<=', (value, operand) => value <= operand],
])

/** One of the parts of a format code that semicolons separate. */
export class FormatSection {
  /** The General format, which has no tokens. */
  readonly isDefault: boolean
  readonly tokens: readonly FormatToken[] = []
  readonly cond: FormatCondition | null = null
  /** three or six hex digits */
  readonly color: string | null = null
  readonly type: FormatType = FormatType.TEXT
  readonly dateInfo: DateInfo | null = null

  readonly #writer: SectionWriter | undefined

  constructor(code: string) {
    this.isDefault = code === 'General'
    if (this.isDefault) return
    const section = readSection(code)
    this.tokens = section.tokens
    this.cond = section.cond
    this.color = section.color
    this.dateInfo = section.dateSeen ? describeDate(section.tokens) : null
    this.#writer = new SectionWriter(section, this.dateInfo?.ss0 ?? null)
    if (this.dateInfo) this.type = FormatType.DATETIME
    else if (this.#writer.hasPlaceholders) this.type = FormatType.NUMBER
  }

  get hasCondition(): boolean {
    return this.cond !== null
  }

  isApplicable(value: unknown): boolean {
    return typeof value !== 'number' || this.cond === null || this.checkCondition(value)
  }

  /** A condition with an operator that nobody knows never holds. */
  checkCondition(value: number): boolean {
    const { cond } = this
    return cond !== null && (comparisons.get(cond.operator)?.(value, cond.operand) ?? false)
  }

  /** Whether its condition lets negative numbers alone through, so that it draws their sign itself. */
  isForNegative(): boolean {
    if (!this.cond) return false
    const { operator, operand } = this.cond
    if (operator === '<') return operand <= 0
    return (operator === '<=' || operator === '=') && operand < 0
  }

  containsAtSymbol(): boolean {
    return this.tokens.some(token => token.kind === '@')
  }

  isNumber(): boolean {
    return this.type === FormatType.NUMBER
  }

  isDateTime(): boolean {
    return this.type === FormatType.DATETIME
  }

  isDate(): boolean {
    return this.dateInfo?.isDate ?? false
  }

  isTime(): boolean {
    return this.dateInfo?.isTime ?? false
  }

  isDuration(): boolean {
    return this.dateInfo?.isDuration ?? false
  }

  /** Whether it shows numbers as cells without a format do, apart from their sign. */
  isGeneral(): boolean {
    const { tokens } = this
    if (this.#writer?.hasNumerals) return false
    return this.isDefault || (tokens.at(-1)?.kind === 'G' && /^-?General$/.test(textOf(tokens)))
  }

  formatValue(value: unknown, locale: NumberFormatLocale): SectionText {
    if (!this.#writer) return { text: formatGeneral(value, locale.DEC) }
    if (typeof value === 'boolean') return this.#writer.write(value ? 'TRUE' : 'FALSE', locale)
    if (value === '' || value === null || value === undefined) return { text: '' }
    return this.#writer.write(typeof value === 'number' ? value : String(value), locale)
  }
}

function textOf(tokens: readonly FormatToken[]): string {
  return tokens.map(({ text }) => text).join('')
}

function describeDate(tokens: readonly FormatToken[]): DateInfo {
  const has = (kinds: string) => tokens.some(token => kinds.includes(token.kind))
  const countDigits = ({ kind, text }: FormatToken) =>
    kind === 's' && text.startsWith('.') ? text.length - 1 : 0
  return {
    ss0: tokens.reduce((most, token) => Math.min(Math.max(most, countDigits(token)), 3), 0),
    isDate: !has('ZHhMs'),
    isTime: !has('bymd'),
    isDuration: has('Z'),
  }
}
