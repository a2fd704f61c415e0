import { own } from '#common/own.ts'
import { builtinFormats } from './builtin-formats.ts'
import type { CivilDate } from './civil-date.ts'
import { decreaseDecimal, increaseDecimal } from './decimal-places.ts'
import {
  type FormatCode,
  type FormattedValue,
  forgetFormatCodes,
  getFormatCode,
} from './format-code.ts'
import { localeKeyMap, NumberFormatLocale } from './number-format-locale.ts'
import { forgetPatterns } from './number-writer.ts'
import { serialize } from './serial-date.ts'

/** Turns values into the texts that cells show, in the words and symbols of one locale. */
export class NumberFormatter {
  readonly #locale = new NumberFormatLocale()

  static isDate(code: string): boolean {
    return test(code, format => format.isDate())
  }

  static isTime(code: string): boolean {
    return test(code, format => format.isTime())
  }

  static isDateTime(code: string): boolean {
    return test(code, format => format.isDateTime())
  }

  static isDuration(code: string): boolean {
    return test(code, format => format.isDuration())
  }

  static getBuiltinFormat(id: number): string | undefined {
    return builtinFormats.get(id)
  }

  static clearCache(): void {
    forgetFormatCodes()
    forgetPatterns()
  }

  static increaseDecimal(code: string): string {
    return increaseDecimal(code)
  }

  static decreaseDecimal(code: string): string {
    return decreaseDecimal(code)
  }

  /** Fails for a code that can't be read, and for a value that the format can't show. */
  format(code: string, value: unknown): FormattedValue {
    return getFormatCode(code).render(value, this.#locale)
  }

  formatDateTime(code: string, date: CivilDate): string {
    return this.format(code, serialize(date)).v
  }

  /** The text, or the value itself where `format` fails. */
  render<Value>(code: string, value: Value): string | Value {
    try {
      return getFormatCode(code).formatValue(value, this.#locale)
    } catch {
      return value
    }
  }

  getLocaleData(): NumberFormatLocale {
    return this.#locale
  }

  /** Takes over what a workbook's locale data says of names and symbols. */
  updateLocaleData(data: Readonly<Record<string, unknown>>): void {
    for (const [key, value] of Object.entries(data)) {
      const field = own(localeKeyMap, key)
      if (field) Object.assign(this.#locale, { [field]: value })
    }
  }
}

function test(code: string, holds: (format: FormatCode) => boolean): boolean {
  try {
    return holds(getFormatCode(code))
  } catch {
    return false
  }
}
