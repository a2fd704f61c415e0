import type {
  AlignmentRecord,
  AlignmentValues,
  BorderRecord,
  BorderValues,
  FillRecord,
  FillValues,
  FontRecord,
  FontValues,
  NumberFormatRecord,
  NumberFormatValues,
} from './part-records.ts'
import { TableEntry } from './style-table.ts'

/** `references` is always written as 0, and never read. `quotePrefix` is 1 or 0. */
export type CellStyleJson = readonly [
  references: number,
  fontId: number,
  fillId: number,
  alignmentId: number,
  borderId: number,
  nfId: number,
  quotePrefix: number,
]

export interface CellStyleValues {
  font: Partial<FontValues>
  fill: Partial<FillValues>
  alignment: Partial<AlignmentValues>
  border: Partial<BorderValues>
  nf: Partial<NumberFormatValues>
  quoteprefix: boolean
}

/** Where a style finds its parts. */
export interface PartTables {
  getFont(id: number): FontRecord
  getFill(id: number): FillRecord
  getAlignment(id: number): AlignmentRecord
  getBorder(id: number): BorderRecord
  getNumberFormat(id: number): NumberFormatRecord
}

/** The look of cells: one entry of each table of parts. Cells refer to it by its index. */
export class CellStyle extends TableEntry {
  fontId = 0
  fillId = 0
  alignmentId = 0
  borderId = 0
  nfId = 0
  /** A text that begins with "=" is no formula then. */
  quotePrefix = false

  readonly #tables: PartTables

  constructor(tables: PartTables) {
    super()
    this.#tables = tables
  }

  static fromJSON(tables: PartTables, json: CellStyleJson): CellStyle {
    const style = new CellStyle(tables)
    const [, fontId, fillId, alignmentId, borderId, nfId, quotePrefix] = json
    return Object.assign(style, {
      fontId,
      fillId,
      alignmentId,
      borderId,
      nfId,
      quotePrefix: quotePrefix > 0,
    })
  }

  getFont(): FontRecord {
    return this.#tables.getFont(this.fontId)
  }

  getFill(): FillRecord {
    return this.#tables.getFill(this.fillId)
  }

  getAlignment(): AlignmentRecord {
    return this.#tables.getAlignment(this.alignmentId)
  }

  getBorder(): BorderRecord {
    return this.#tables.getBorder(this.borderId)
  }

  getNumberFormat(): NumberFormatRecord {
    return this.#tables.getNumberFormat(this.nfId)
  }

  getQuotePrefix(): boolean {
    return this.quotePrefix
  }

  toKey(): string {
    return this.toJSON().join()
  }

  /** A copy that finds its parts in the same tables, or in those given. */
  clone(tables: PartTables = this.#tables): CellStyle {
    return CellStyle.fromJSON(tables, this.toJSON())
  }

  toJSON(): CellStyleJson {
    const { fontId, fillId, alignmentId, borderId, nfId, quotePrefix } = this
    return [0, fontId, fillId, alignmentId, borderId, nfId, quotePrefix ? 1 : 0]
  }

  toStyleJSON(): CellStyleValues {
    return {
      font: this.getFont().toJSON(),
      fill: this.getFill().toJSON(),
      alignment: this.getAlignment().toJSON(),
      border: this.getBorder().toJSON(),
      nf: this.getNumberFormat().toJSON(),
      quoteprefix: this.quotePrefix,
    }
  }
}
