import { pickBy } from 'es-toolkit'
import { isDefined } from '#common/is-defined.ts'
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import { createLocaleData, type LocaleData, type LocaleInfo } from './locale-data.ts'

/** All of a workbook that depends on its language and country. Never changes. */
export class LocaleHelper {
  readonly #code: string
  readonly #formatter = new NumberFormatter()
  readonly #data: LocaleData
  #collator: Intl.Collator | undefined

  constructor(code = 'en_US', info: LocaleInfo = {}) {
    this.#code = code
    // What a file has as null counts as missing.
    const given = pickBy(info, isDefined)
    this.#formatter.updateLocaleData(given)
    this.#data = createLocaleData(given, this.#formatter.getLocaleData())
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
