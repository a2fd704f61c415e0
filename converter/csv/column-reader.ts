import type { FieldReader, FieldValue } from './field-values.ts'
import { type CodeRule, codeRules } from './number-or-code.ts'
import { readRows, sampleLength } from './split-fields.ts'

/** What the first fields of a column say of all. */
class Column {
  /** the rules by which some of its fields are surely codes */
  readonly #kept = new Set<CodeRule>()
  /** the rules by which some of its numbers can't be codes */
  readonly #broken = new Set<CodeRule>()
  /** how many decimals its numbers have */
  readonly #places = new Set<number>()
  /** some have decimals other than zeros */
  #hasFractions = false
  /** some end in a zero that no program leaves, as in "3.10" */
  #hasOwnZeros = false

  add(field: string, { value, isForeign }: FieldValue): void {
    const isCounted = isForeign || typeof value === 'number'
    for (const rule of codeRules) {
      if (!isCounted && rule.sure.test(field)) this.#kept.add(rule)
      if (isCounted && !rule.alike.test(field)) this.#broken.add(rule)
    }
  }

  addNumber(decimals = ''): void {
    this.#places.add(decimals.length)
    if (/[^0]/.test(decimals)) this.#hasFractions = true
    if (/\d0$/.test(decimals)) this.#hasOwnZeros = true
  }

  /**
   * The pattern of the codes in this column, if it has any. Of several rules the last one counts: that of versions takes in
   * whole numbers, too.
   */
  get codes(): RegExp | undefined {
    return codeRules.findLast(rule => this.#kept.has(rule) && !this.#broken.has(rule))?.alike
  }

  /**
   * Programs write "1999.0" for a whole number beside empty fields. Elsewhere, zeros at the end belong to an amount, a
   * measure or a version.
   */
  get keepsZeros(): boolean {
    return this.#hasOwnZeros || (this.#hasFractions && this.#places.size === 1)
  }
}

/** Reads the fields of a table by what else stands in their columns. */
export class ColumnReader {
  readonly #fields: FieldReader
  readonly #codes: readonly (RegExp | undefined)[]
  readonly #keepsZeros: readonly boolean[]
  /** finds the ".0" that programs write behind whole numbers */
  readonly #spareZero: RegExp

  constructor(text: string, delimiter: string, fields: FieldReader) {
    this.#fields = fields
    const columns: Column[] = []
    const rows = [...readRows(text.slice(0, sampleLength), delimiter)]
    // The last line may be cut: "12:3" is no time.
    if (text.length > sampleLength) rows.pop()
    // The first row may have years as the names of its columns.
    const firstNumbers = rows.length > 1 ? 1 : 0
    for (const [at, row] of rows.entries()) {
      for (const [col, padded] of row.entries()) {
        const field = padded.trim()
        const read = fields.read(field)
        columns[col] ??= new Column()
        columns[col].add(field, read)
        const isNumber = typeof read.value === 'number' && !field.endsWith('%')
        if (isNumber && at >= firstNumbers) columns[col].addNumber(field.split(fields.decimal)[1])
      }
    }
    this.#codes = columns.map(({ codes }) => codes)
    this.#keepsZeros = columns.map(({ keepsZeros }) => keepsZeros)
    const decimal = fields.decimal === '.' ? '\\.' : fields.decimal
    this.#spareZero = new RegExp(`^( *-?(?:0|[1-9]\\d*))${decimal}0(?= *$)`)
  }

  read(field: string, col: number): FieldValue {
    if (this.#codes[col]?.test(field.trim())) return { value: field }
    const written = this.#keepsZeros[col] ? field : field.replace(this.#spareZero, '$1')
    return this.#fields.read(written)
  }
}
