import { parseJson } from '#common/parse-json.ts'
import type { CellValue } from '../../model/cells/cell-model.ts'
import { HtmlTableWalker } from '../../model/paste/html-table-walker.ts'
import { toSafeHref } from '../../model/plugin/link-address.ts'
import { isRichTextJSON } from '../../model/style/rich-text.ts'
import { RichTextValue } from '../../model/style/rich-text-value.ts'
import { isUrlText } from '../../shared/url-text.ts'
import { type PastedCell, PasteValueKind, toNormalCell } from './pasted-cells.ts'
import { readShownText } from './pasted-text.ts'

/**
 * How far the attributes of a table are believed. `orli-formula`: its formulas and values; `orli-value`: its values
 * alone; `text`: both, but only where the cell still shows the text that it had when they were written.
 */
export type CellMode = 'orli-formula' | 'orli-value' | 'text'

/** Reads what the cells of an HTML table hold. */
export class HtmlTableDataReader extends HtmlTableWalker {
  readonly data: (PastedCell | undefined)[][] = []
  readonly notes: (string | null)[][] = []
  readonly links: (string | null)[][] = []
  readonly #mode: CellMode

  constructor(table: HTMLTableElement, mode: CellMode) {
    super(table)
    this.#mode = mode
  }

  override run(): this {
    super.run()
    return this
  }

  override onRow(): undefined {
    for (const rows of [this.data, this.notes, this.links]) rows.push([])
  }

  override onCell(cell: HTMLTableCellElement, row: number, col: number): undefined {
    super.onCell(cell, row, col)
    this.data[row]![col] = readCell(cell, this.#mode)
    this.notes[row]![col] = cell.getAttribute('data-sheets-note')
    this.links[row]![col] = readHref(cell.querySelector('a'))
  }
}

/** The web address of a link. Null where it has none, as a link within the page that it was copied from. */
export function readHref(link: Element | null): string | null {
  const href = link?.getAttribute('href')?.trim()
  return isUrlText(href) && toSafeHref(href) ? href : null
}

function readCell(cell: HTMLTableCellElement, mode: CellMode): PastedCell {
  const text = readShownText(cell)
  if (mode === 'orli-value') {
    const value = readValue(cell)
    if (value === undefined) return toNormalCell(text)
    return toSheetValue(value instanceof RichTextValue ? value.getText() : value)
  }
  const written = readWritten(cell)
  if (mode === 'orli-formula') return written ?? toNormalCell('')
  // Cells that were copied here say what they showed (`data-orli-repr`). Another spreadsheet program marks its cells by
  // `data-sheets-value` and doesn't say it, so these are believed.
  const isCurrent =
    cell.hasAttribute('data-sheets-value') || text === cell.getAttribute('data-orli-repr')?.trim()
  return written && isCurrent ? written : toNormalCell(text)
}

function readWritten(cell: HTMLTableCellElement): PastedCell | null {
  const formula = cell.getAttribute('data-sheets-formula')
  if (formula) return { type: PasteValueKind.R1C1, value: formula }
  const value = readValue(cell)
  return value === undefined ? null : toSheetValue(value)
}

function toSheetValue(value: CellValue): PastedCell {
  return { type: PasteValueKind.SheetValue, value }
}

/** Any page may write the attribute, so only what a cell can hold is taken. */
function readValue(cell: HTMLTableCellElement): CellValue | undefined {
  const value = parseJson(cell.getAttribute('data-orli-value'))
  if (isRichTextJSON(value)) {
    const isWhole = Array.isArray(value.v) && value.v.every(run => typeof run?.tx === 'string')
    return isWhole ? RichTextValue.fromJSON(value) : undefined
  }
  const isPlain = ['string', 'number', 'boolean'].includes(typeof value)
  return isPlain ? (value as string | number | boolean) : undefined
}
