import { ptFromTwips, pxFromTwips } from '../drawing/units.ts'
import type { SheetXml } from '../xlsx/sheet-xml.ts'
import { CellGrid, usualDigits } from './drawings/cell-grid.ts'
import type { FontRecord } from './font-record.ts'
import type { RecordReader } from './record-reader.ts'

/** How wide the columns of a sheet are, and how high its rows: for its XML, and in px for what is drawn over it. */
export class SheetSizes {
  readonly grid: CellGrid
  readonly #xml: SheetXml
  /** how many digits the usual columns have room for */
  #baseWidth = usualDigits
  /** twips of the usual rows; 0 where the sheet doesn't say it */
  #rowHeight = 0
  /** Rows without a record of their own are hidden. */
  #hidesOthers = false

  constructor(xml: SheetXml, font: FontRecord | undefined) {
    this.#xml = xml
    this.grid = new CellGrid(font)
    xml.defaultWidth = 0
  }

  readRow(record: RecordReader): void {
    const row = record.u16()
    // the first and last column with cells
    record.skip(4)
    const height = record.u16()
    // unused
    record.skip(4)
    const flags = record.u16()
    const style = record.u16() & styleBits
    const level = flags & levelBits
    const isUsual = (height & usualHeightFlag) !== 0
    if (flags & rowFlag.isHidden) this.grid.rows.set(row, 0)
    else if (!isUsual) this.grid.rows.set(row, pxFromTwips(height))
    else if (this.#hidesOthers) this.grid.rows.set(row, pxFromTwips(this.#rowHeight))
    const attributes = [
      !isUsual && ` ht="${ptFromTwips(height)}"`,
      flags & rowFlag.hasOwnHeight && ' customHeight="1"',
      flags & rowFlag.isHidden && ' hidden="1"',
      flags & rowFlag.isFolded && ' collapsed="1"',
      level && ` outlineLevel="${level}"`,
      flags & rowFlag.hasStyle && ` s="${style}" customFormat="1"`,
    ]
    this.#xml.setRow(row, attributes.filter(Boolean).join(''))
  }

  readColumns(record: RecordReader): void {
    const [first, last] = [record.u16(), record.u16()]
    const width = record.u16() / columnUnits
    const [style, flags] = [record.u16(), record.u16()]
    const isHidden = (flags & columnFlag.isHidden) !== 0
    const isFolded = (flags & columnFlag.isFolded) !== 0
    const level = (flags >> 8) & levelBits
    this.grid.setWidths(first, last, isHidden ? 0 : width)
    this.#xml.columns.push(
      `<col min="${first + 1}" max="${last + 1}" width="${width}" style="${style}"` +
        `${isHidden ? ' hidden="1"' : ''}${isFolded ? ' collapsed="1"' : ''}` +
        `${level ? ` outlineLevel="${level}"` : ''}/>`,
    )
  }

  /** Columns have room for so many digits, and some air around them. */
  readDefaultWidth(record: RecordReader): void {
    const digits = record.u16()
    this.#xml.defaultWidth = 0
    this.#baseWidth = digits
    this.grid.setUsualRoom(digits)
  }

  /** Here the columns are as wide as so many digits, with the air around them. */
  readExactWidth(record: RecordReader): void {
    const digits = record.u16() / columnUnits
    this.#xml.defaultWidth = digits
    this.grid.setUsualWidth(digits)
  }

  readDefaultHeight(record: RecordReader): void {
    this.#hidesOthers = (record.u16() & hidesOthersFlag) !== 0
    this.#rowHeight = record.u16()
    this.grid.rows.usual = this.#hidesOthers ? 0 : pxFromTwips(this.#rowHeight)
  }

  finish(): void {
    const height = this.#rowHeight > 0 ? ` defaultRowHeight="${ptFromTwips(this.#rowHeight)}"` : ''
    const hidden = this.#hidesOthers ? ' zeroHeight="1"' : ''
    this.#xml.format = ` baseColWidth="${this.#baseWidth}"${height}${hidden}`
  }
}

/** in a row's height: the row has the usual one of its sheet */
const usualHeightFlag = 0x8000
/** beside the usual height */
const hidesOthersFlag = 2
/** of a row's style; other flags share the number */
const styleBits = 0xfff
/** how many groups a row or column lies in */
const levelBits = 7
const rowFlag = { isFolded: 0x10, isHidden: 0x20, hasOwnHeight: 0x40, hasStyle: 0x80 } as const

/** in the width of a digit */
const columnUnits = 256
const columnFlag = { isHidden: 1, isFolded: 0x1000 } as const
