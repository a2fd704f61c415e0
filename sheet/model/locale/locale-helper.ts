import { NumberFormatter } from '../format/number-formatter.ts'
import type { DateParser } from './date-parser.ts'
import type { InputParser } from './input-parser.ts'
import type { LocaleConverter } from './locale-converter.ts'
import { createLocaleData, type LocaleData, type LocaleInfo } from './locale-data.ts'
import type { LocaleNotation } from './locale-notation.ts'
import type { NumberSymbols } from './number-symbols.ts'

let Notation: typeof LocaleNotation | undefined

/** For `locale-notation.ts`, which has it. It comes with formulas. */
export function setNotation(loaded: typeof LocaleNotation): void {
  Notation = loaded
}

/** All of a workbook that depends on its language and country. Never changes. */
export class LocaleHelper {
  readonly #code: string
  readonly #formatter = new NumberFormatter()
  readonly #data: LocaleData
  #collator: Intl.Collator | undefined
  #notation: LocaleNotation | undefined

  constructor(code = 'en_US', info: LocaleInfo = {}) {
    this.#code = code
    this.#formatter.updateLocaleData(info)
    this.#data = createLocaleData(info, this.#formatter.getLocaleData())
  }

  getCode(): string {
    return this.#code
  }

  /** Takes "a" and "A" for the same, but not "a" and "á". */
  getCollator(): Intl.Collator {
    this.#collator ??= createCollator(this.#code)
    return this.#collator
  }

  getSSF(): NumberFormatter {
    return this.#formatter
  }

  getData(): LocaleData {
    return this.#data
  }

  getDateParser(): DateParser {
    return this.#getNotation().dateParser
  }

  getLocaleConverter(): LocaleConverter {
    return this.#getNotation().converter
  }

  getSymbols(): NumberSymbols {
    return this.#getNotation().converter.symbols
  }

  getInputParser(): InputParser {
    return this.#getNotation().inputParser
  }

  #getNotation(): LocaleNotation {
    if (!Notation) throw new Error("What reads texts in a locale's notation isn't loaded yet")
    this.#notation ??= new Notation(this)
    return this.#notation
  }
}

/** A code that the platform refuses sorts as English does. */
function createCollator(code: string): Intl.Collator {
  const options = { sensitivity: 'accent' } as const
  try {
    return new Intl.Collator(code.replaceAll('_', '-'), options)
  } catch {
    return new Intl.Collator('en-US', options)
  }
}
