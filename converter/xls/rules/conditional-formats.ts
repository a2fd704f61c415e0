import { escapeXml } from '#common/escape-xml.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { writeFormula } from '../formulas/formula-text.ts'
import type { RecordReader } from '../record-reader.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { readCellOverlay } from './cell-overlay.ts'
import { type CellRanges, readRanges } from './cell-ranges.ts'
import { readColorScale } from './color-scale.ts'
import { comparisons } from './comparisons.ts'

const ruleKind = { comparison: 1, formula: 2, colorScale: 3 } as const

/** Stands before the content of records that programs up to 2003 don't know. */
const laterHeadSize = 12

/** The looks that cells get by what they hold. Each list of cells comes before its rules. */
export class ConditionalFormats {
  readonly #globals: WorkbookGlobals
  /** of the whole workbook */
  readonly #overlays: XmlElement[]
  readonly #written: string[] = []
  #cells: CellRanges | undefined

  constructor(globals: WorkbookGlobals, overlays: XmlElement[]) {
    this.#globals = globals
    this.#overlays = overlays
  }

  readCells(record: RecordReader): void {
    this.#cells = undefined
    record.skip(12)
    this.#cells = readRanges(record)
  }

  readRule(record: RecordReader): void {
    if (!this.#cells) return
    const { ranges, first } = this.#cells
    const kind = record.u8()
    if (kind !== ruleKind.comparison && kind !== ruleKind.formula) return
    // Counted from 1 here.
    const operator = comparisons[record.u8() - 1]
    const sizes = [record.u16(), record.u16()]
    const overlay = readCellOverlay(record)
    const formulas = sizes
      .filter(size => size > 0)
      .map(size => writeFormula({ size, record }, first, this.#globals))
    const test =
      kind === ruleKind.comparison
        ? `type="cellIs" operator="${operator ?? 'equal'}"`
        : 'type="expression"'
    this.#write(
      ranges,
      `${test} dxfId="${this.#overlays.length}"`,
      formulas.map(formula => `<formula>${escapeXml(formula)}</formula>`).join(''),
    )
    this.#overlays.push(overlay)
  }

  readLaterCells(record: RecordReader): void {
    record.skip(laterHeadSize)
    this.readCells(record)
  }

  /** Of the kinds that came in 2007, sheets show colour scales. */
  readLaterRule(record: RecordReader): void {
    if (!this.#cells) return
    const { ranges, first } = this.#cells
    record.skip(laterHeadSize)
    if (record.u8() !== ruleKind.colorScale) return
    record.skip(1)
    const formulaSizes = record.u16() + record.u16()
    // A look without content has two bytes of it nevertheless.
    record.skip(record.u32() || 2)
    record.skip(formulaSizes)
    record.skip(record.u16())
    record.skip(5)
    record.skip(record.u8())
    this.#write(ranges, 'type="colorScale"', readColorScale(record, first, this.#globals))
  }

  #write(ranges: string, attributes: string, content: string): void {
    const priority = this.#written.length + 1
    this.#written.push(
      `<conditionalFormatting sqref="${ranges}"><cfRule ${attributes} priority="${priority}">` +
        `${content}</cfRule></conditionalFormatting>`,
    )
  }

  write(): readonly string[] {
    return this.#written
  }
}
