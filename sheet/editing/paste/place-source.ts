import type { CellValue } from '../../model/cells/cell-model.ts'
import { isOneCell } from '../../model/cells/merged-cell.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { HyperlinkJson, RangeJson } from '../../model/workbook/snapshot.ts'
import type { Coord } from '../../range/coord.ts'
import { unionRanges } from '../../range/range-sets.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { createId } from '../../shared/create-id.ts'
import type { Matrix } from '../../shared/matrix.ts'
import { detectUrl } from '../editor/detect-url.ts'
import { type CopiedBlock, type CopiedRule, copyBlock } from '../plugins/copied-block.ts'
import { isOneCellSource, mapFormat, type PasteFormat, type PasteSource } from './paste-source.ts'
import { PasteValueKind } from './pasted-cells.ts'
import type { PasteKind } from './read-clipboard.ts'
import { cleanText, readPastedCell } from './read-pasted-cell.ts'

/** Repeats a block over an area of a sheet. Rows that a filter hides keep what they have. */
export class SourcePlacer {
  readonly #sheet: Sheet
  readonly #area: SheetRange
  readonly #source: PasteSource
  /** For each row of the area, which row of the block comes there; null where a filter hides the row */
  readonly #sourceRows: readonly (number | null)[]
  /** What the area has now, where some of it stays */
  readonly #kept: CopiedBlock | null
  /** One cell merged from several, of which only the first has a value */
  readonly #isOneCell: boolean

  constructor(sheet: Sheet, area: SheetRange, source: PasteSource) {
    this.#sheet = sheet
    this.#area = area
    this.#source = source
    let next = 0
    this.#sourceRows = area
      .listRows()
      .map(row => (sheet.isFilteredRow(row) ? null : next++ % source.height))
    this.#kept = this.#sourceRows.includes(null) ? copyBlock(sheet, area, () => false, false) : null
    this.#isOneCell = isOneCellSource(source) && isOneCell(sheet, area)
  }

  place(kind: PasteKind): Partial<CopiedBlock> {
    const { data, validation, cf } = this.#source
    const format = kind === 'value' ? undefined : this.#placeFormat()
    if (kind === 'format' || !data) return format ? { format } : {}
    const block = this.#placeData(data, format)
    if (kind === 'value') return block
    return {
      ...block,
      ...this.#placeNotes(),
      hyperlink: this.#placeLinks(data),
      ...(validation && { validation: this.#placeRules(validation, this.#kept?.validation) }),
      ...(cf && { cf: this.#placeRules(cf, this.#kept?.cf) }),
    }
  }

  /** One entry for each cell of the area */
  #spread<Value, Placed>(
    from: Matrix<Value>,
    kept: Matrix<Placed> | undefined,
    place: (value: Value, cell: Coord) => Placed,
  ): Placed[][] {
    const { row: top } = this.#area.getTopLeftCorner()
    const cols = this.#area.listCols()
    return this.#sourceRows.map((sourceRow, y) => {
      if (sourceRow === null) return [...kept![y]!]
      const line = from[sourceRow]!
      return cols.map((col, x) => place(line[x % line.length]!, { row: top + y, col }))
    })
  }

  /** Repeated over the area only where that has hidden rows. Else `FillPlugin` does it. */
  #placeFormat(): PasteFormat | undefined {
    const { format } = this.#source
    const kept = this.#kept
    if (!format || !kept) return format
    const none = this.#sourceRows.map(() => this.#area.listCols().map(() => null))
    return mapFormat(format, (grid, part) =>
      this.#spread<unknown, unknown>(grid, kept.format[part] ?? none, it => it),
    )
  }

  #placeData(data: NonNullable<PasteSource['data']>, format: PasteFormat | undefined) {
    const { row: top, col: left } = this.#area.getTopLeftCorner()
    const codeAt = (row: number, col: number) =>
      this.#sheet.getComputedCellStyle(row, col).getNumberFormat().fc
    const pasted = format?.numberFormat
    const codes = this.#area.listRows().map((row, y) =>
      this.#area.listCols().map((col, x) => {
        const line = pasted?.[y % pasted.length]
        return line ? (line[x % line.length]?.fc ?? null) : codeAt(row, col)
      }),
    )
    let hasNewCode = false
    const locale = this.#sheet.getWorkbook().getLocale()
    const values = this.#spread(data, this.#kept?.data, (cell, place): CellValue => {
      if (!cell || this.#isCovered(place)) return null
      const line = codes[place.row - top]!
      const { value, code } = readPastedCell(cell, place, line[place.col - left]!, locale)
      if (code) {
        line[place.col - left] = code
        hasNewCode = true
      }
      return value
    })
    const numberFormat = codes.map(line => line.map(fc => ({ fc })))
    const look = hasNewCode ? { ...format, numberFormat } : format
    // `FillPlugin` moves references by the distance from `rows` and `left` to the target. The formulas are already
    // written for the target, so these are its own.
    return { data: values, rows: this.#area.listRows(), left, ...(look && { format: look }) }
  }

  #placeNotes(): Pick<CopiedBlock, 'notes'> | undefined {
    const { notes } = this.#source
    if (!notes?.flat().some(Boolean)) return undefined
    const place = (note: string | null, cell: Coord) => (this.#isCovered(cell) ? null : note)
    return { notes: this.#spread(notes, this.#kept?.notes, place) }
  }

  /** A text that is an address becomes a link, as if it were typed. */
  #placeLinks(data: NonNullable<PasteSource['data']>): Matrix<HyperlinkJson | null> {
    const links = data.map((line, row) =>
      line.map((cell, col) => {
        const isText = cell?.type === PasteValueKind.Normal
        return (
          this.#source.links?.[row]?.[col] ?? (isText ? detectUrl(cleanText(cell.value)) : null)
        )
      }),
    )
    return this.#spread(links, this.#kept?.hyperlink, (link, cell): HyperlinkJson | null => {
      if (!link || this.#isCovered(cell)) return null
      return { id: createId(), ...cell, display: link.display, location: link.location }
    })
  }

  #isCovered({ row, col }: Coord): boolean {
    const corner = this.#area.getTopLeftCorner()
    return this.#isOneCell && (row > corner.row || col > corner.col)
  }

  /** Row by row, since hidden rows stand between those of the block. */
  #placeRules(rules: readonly CopiedRule[], kept: readonly CopiedRule[] = []): CopiedRule[] {
    const { width } = this.#source
    const areaWidth = this.#area.getWidth()
    const place = (rule: CopiedRule, isKept: boolean): CopiedRule => {
      const placed: RangeJson[] = []
      for (const [y, sourceRow] of this.#sourceRows.entries()) {
        if ((sourceRow === null) !== isKept) continue
        const line = sourceRow ?? y
        for (const [top, left, bottom, right] of rule.ranges) {
          if (line < top || line > bottom) continue
          const step = isKept ? areaWidth : width
          for (let x = 0; x < areaWidth; x += step) placed.push([y, x + left, y, x + right])
        }
      }
      return { ...rule, ranges: unionRanges(placed) }
    }
    return [...rules.map(rule => place(rule, false)), ...kept.map(rule => place(rule, true))]
  }
}
