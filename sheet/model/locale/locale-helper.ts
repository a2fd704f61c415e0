import { NumberFormatter } from '../format/number-formatter.ts'
import { DateParser } from './date-parser.ts'
import { InputParser } from './input-parser.ts'
import { LocaleConverter } from './locale-converter.ts'
import {
  createLocaleData,
  getTimeFormats,
  type LocaleData,
  type LocaleInfo,
} from './locale-data.ts'
import type { NumberSymbols } from './number-symbols.ts'

/** All of a workbook that depends on its language and country. Never changes. */
export class LocaleHelper {
  readonly #code: string
  readonly #collator: Intl.Collator
  readonly #formatter = new NumberFormatter()
  readonly #data: LocaleData
  readonly #dateParser: DateParser
  readonly #converter: LocaleConverter
  readonly #inputParser: InputParser

  constructor(code = 'en_US', info: LocaleInfo = {}) {
    this.#code = code
    this.#collator = createCollator(code)
    this.#formatter.updateLocaleData(info)
    this.#data = createLocaleData(info, this.#formatter.getLocaleData())
    const { date_patterns } = this.#data
    this.#dateParser = new DateParser(this.#data, date_patterns, getTimeFormats(this.#data))
    this.#converter = new LocaleConverter(this.#data)
    this.#inputParser = new InputParser(this)
  }

  getCode(): string {
    return this.#code
  }

  /** Takes "a" and "A" for the same, but not "a" and "á". */
  getCollator(): Intl.Collator {
    return this.#collator
  }

  getSSF(): NumberFormatter {
    return this.#formatter
  }

  getData(): LocaleData {
    return this.#data
  }

  getDateParser(): DateParser {
    return this.#dateParser
  }

  getLocaleConverter(): LocaleConverter {
    return this.#converter
  }

  getSymbols(): NumberSymbols {
    return this.#converter.symbols
  }

  getInputParser(): InputParser {
    return this.#inputParser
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
