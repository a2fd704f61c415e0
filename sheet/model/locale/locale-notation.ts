import { DateParser } from './date-parser.ts'
import { InputParser } from './input-parser.ts'
import { LocaleConverter } from './locale-converter.ts'
import { getTimeFormats } from './locale-data.ts'
import { type LocaleHelper, setNotation } from './locale-helper.ts'

/** How people write values and formulas in a locale: for whoever computes or changes cells, not to show them. */
export class LocaleNotation {
  readonly dateParser: DateParser
  readonly converter: LocaleConverter
  readonly inputParser: InputParser

  constructor(locale: LocaleHelper) {
    const data = locale.getData()
    this.dateParser = new DateParser(data, data.date_patterns, getTimeFormats(data))
    this.converter = new LocaleConverter(data)
    this.inputParser = new InputParser({
      getCode: () => locale.getCode(),
      getData: () => data,
      getDateParser: () => this.dateParser,
      getSymbols: () => this.converter.symbols,
    })
  }
}

setNotation(LocaleNotation)
