import type { BuiltPackage } from '../container/built-package.ts'
import { makeElement } from '../xml/make-element.ts'
import type { RecordReader } from './record-reader.ts'
import { laterHeadSize } from './records.ts'
import { readRange } from './rules/cell-ranges.ts'

interface SheetTable {
  readonly ref: string
  readonly hasHeader: boolean
  readonly hasTotals: boolean
  readonly hasFilter: boolean
  look?: TableLook
}

interface TableLook {
  readonly name: string
  readonly flags: number
}

/** What tells a table from other features of a sheet, which have the same kind of record. */
const tableFeature = 5
/** What tells a table's look from what else is said of it in the same kind of record. */
const lookPart = 1
const filterBit = 2
const lookFlag = { firstColumn: 1, lastColumn: 2, rowStripes: 4, columnStripes: 8 } as const

/** The tables of a sheet, which programs know since 2007. Their looks come after them. */
export class SheetTables {
  /** by their numbers in the workbook */
  readonly #tables = new Map<number, SheetTable>()

  readTable(record: RecordReader): void {
    record.skip(laterHeadSize)
    if (record.u16() !== tableFeature) return
    // unused
    record.skip(5)
    const rangeCount = record.u16()
    // the size of what follows, and unused bytes
    record.skip(6)
    if (rangeCount !== 1) return
    const ref = readRange(record).label
    // where the table's data come from
    record.skip(4)
    const number = record.u32()
    const hasHeader = record.u32() !== 0
    const hasTotals = record.u32() !== 0
    // the next column's number, a size, and the program's version
    record.skip(12)
    const hasFilter = (record.u16() & filterBit) !== 0
    this.#tables.set(number, { ref, hasHeader, hasTotals, hasFilter })
  }

  readLook(record: RecordReader): void {
    record.skip(laterHeadSize)
    const part = record.u16()
    const table = this.#tables.get(record.u32())
    if (part !== lookPart || !table) return
    const flags = record.u16()
    table.look = { flags, name: record.text(record.u16()) }
  }

  write(file: BuiltPackage, sheetPart: string): void {
    for (const [number, { ref, hasHeader, hasTotals, hasFilter, look }] of this.#tables) {
      const target = `xl/tables/table${number}.xml`
      // Its own name isn't needed: formulas of these files name cells, not tables.
      const name = `Table${number}`
      const flag = (bit: number) => (look && look.flags & bit ? 1 : 0)
      const attributes = {
        ref,
        name,
        displayName: name,
        headerRowCount: hasHeader ? 1 : 0,
        totalsRowCount: hasTotals ? 1 : 0,
      }
      file.add(
        target,
        makeElement('s:table', attributes, [
          hasFilter ? makeElement('s:autoFilter', { ref }) : undefined,
          makeElement('s:tableStyleInfo', {
            name: look?.name || undefined,
            showFirstColumn: flag(lookFlag.firstColumn),
            showLastColumn: flag(lookFlag.lastColumn),
            showRowStripes: flag(lookFlag.rowStripes),
            showColumnStripes: flag(lookFlag.columnStripes),
          }),
        ]),
      )
      file.relate(sheetPart, { type: 'table', target, external: false })
    }
  }
}
