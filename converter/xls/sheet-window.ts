import type { SheetXml } from '../xlsx/sheet-xml.ts'
import type { RecordReader } from './record-reader.ts'
import { laterHeadSize } from './records.ts'

/** What the window around a sheet shows: its grid, the panes that stay in place, and its tab. */
export class SheetWindow {
  readonly #xml: SheetXml
  /** Whether the panes stay in place: the record of the window says so before the one of the panes comes. */
  #isFrozen = false

  constructor(xml: SheetXml) {
    this.#xml = xml
  }

  read(record: RecordReader): void {
    const flags = record.u16()
    this.#isFrozen = (flags & windowFlag.isFrozen) !== 0
    this.#xml.view = [
      flags & windowFlag.showsGrid ? '' : ' showGridLines="0"',
      flags & windowFlag.showsZeros ? '' : ' showZeros="0"',
      flags & windowFlag.runsLeft ? ' rightToLeft="1"' : '',
    ].join('')
  }

  readPanes(record: RecordReader): void {
    const [left, top] = [record.u16(), record.u16()]
    if (this.#isFrozen) this.#xml.pane = `<pane xSplit="${left}" ySplit="${top}" state="frozen"/>`
  }

  readTab(record: RecordReader): void {
    const recordSize = 4
    record.skip(laterHeadSize + recordSize)
    const color = record.u32() & colorBits
    if (color < automaticColor) this.#xml.tabColor = `<tabColor indexed="${color}"/>`
  }
}

const windowFlag = { showsGrid: 0x02, isFrozen: 0x08, showsZeros: 0x10, runsLeft: 0x40 } as const

/** the number of a tab's colour */
const colorBits = 127
/** From here on, the tab has no colour of its own. */
const automaticColor = 64
