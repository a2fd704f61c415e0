import { type Axis, adjustIndexOnRemove } from '../../range/coord.ts'
import { lineAfterMove, type MoveSections } from '../../range/move-sections.ts'
import { rowAfterSort } from '../../range/row-order.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { readLineIndex, sheetLimits } from '../cells/sheet-limits.ts'
import type { WorkbookParts } from '../workbook/parts.ts'
import type { HyperlinkJson } from '../workbook/snapshot.ts'
import { Hyperlink, type LinkContent } from './hyperlink.ts'

type Sheet = WorkbookParts['sheet']

/** The hyperlinks of a sheet. Each is also a property of its cell, where the grid finds it. */
export class HyperlinkCollection {
  readonly #sheet: Sheet
  readonly #links = new Map<string, Hyperlink>()

  constructor(sheet: Sheet) {
    this.#sheet = sheet
  }

  init(list: readonly HyperlinkJson[]): void {
    for (const json of list) {
      const exists =
        readLineIndex(json.row, sheetLimits.rows) !== -1 &&
        readLineIndex(json.col, sheetLimits.cols) !== -1
      if (exists) this.addHyperlink(json)
    }
  }

  /** Replaces the link that has the same id, if there is one. */
  addHyperlink(json: HyperlinkJson): Hyperlink {
    this.removeHyperlink(json.id)
    const { formulas } = this.#sheet.getWorkbook()
    const link = formulas?.createLink(json, this.#sheet) ?? new Hyperlink(json, this.#sheet)
    this.#links.set(json.id, link)
    this.#sheet.setCellMeta(link.row, link.col, [['link', link]])
    return link
  }

  /** Called when formulas have been loaded: from then on, links into the workbook follow their cells. */
  connect(): void {
    for (const link of [...this.#links.values()]) this.addHyperlink(link.toJSON())
  }

  removeHyperlink(id: string): Hyperlink | null {
    const link = this.#links.get(id)
    if (!link) return null
    this.#links.delete(id)
    link.destroy()
    this.#clearCell(link)
    return link
  }

  addInternalLink(json: HyperlinkJson): void {
    this.addHyperlink(json)
    this.#sheet.runHooks('afterAddInternalLink', json)
  }

  /** The new location may turn a link into the workbook into one out of it, and back. */
  updateInternalLink(json: LinkContent): void {
    const link = this.#links.get(json.id)
    if (!link) return
    const { id, display, location, row, col } = link.toJSON()
    if (this.#isInternal(json.location) === link.isInternal()) {
      link.setDisplay(json.display)
      link.setLocation(json.location)
    } else {
      this.addHyperlink({ ...link.toJSON(), ...json })
    }
    this.#sheet.runHooks('afterUpdateInternalLink', json, { id, display, location })
    this.#sheet.notifyCellChanges(row, col)
  }

  removeInternalLink(id: string): void {
    const link = this.removeHyperlink(id)
    if (link) this.#sheet.runHooks('afterRemoveInternalLink', link.toJSON())
  }

  /** The links are told of no more changes. */
  destroy(): void {
    for (const link of this.#links.values()) link.destroy()
  }

  toJSON(): HyperlinkJson[] {
    return Array.from(this.#links.values(), link => link.toJSON())
  }

  createRowCol(axis: Axis, index: number, count: number): void {
    for (const link of this.#links.values()) if (link[axis] >= index) link[axis] += count
  }

  removeRowCol(axis: Axis, index: number, count: number): void {
    for (const [id, link] of this.#links) {
      const line = adjustIndexOnRemove(link, axis, index, count)
      if (line !== -1) {
        link[axis] = line
        continue
      }
      this.#links.delete(id)
      link.destroy()
    }
  }

  moveRowCol(axis: Axis, sections: MoveSections): void {
    for (const link of this.#links.values()) link[axis] = lineAfterMove(link[axis], sections)
  }

  /** `order` has the new place of each row of the range, both counted from its top. */
  sort(order: readonly number[], range: SheetRange): void {
    const { row: top } = range.getTopLeftCorner()
    const moved = [...this.#links.values()].filter(link => range.includes(link))
    for (const link of moved) {
      this.#clearCell(link)
      link.row = rowAfterSort(link.row, top, order)
    }
    for (const link of moved) this.#sheet.setCellMeta(link.row, link.col, [['link', link]])
  }

  getHyperlinksByDim(axis: Axis, start: number, end: number): HyperlinkJson[] {
    return this.toJSON().filter(link => start <= link[axis] && link[axis] <= end)
  }

  /** One list for each row that isn't skipped, with an entry for each cell. */
  collectRangeInfo(
    range: SheetRange,
    skipRow: (row: number) => boolean = () => false,
  ): (HyperlinkJson | undefined)[][] {
    const cols = range.listCols()
    return range
      .listRows()
      .filter(row => !skipRow(row))
      .map(row => cols.map(col => this.#findAt(row, col)?.toJSON()))
  }

  /** Undoes what changes of other sheets did to the links. */
  repairCross(records: readonly { readonly id: string; readonly location: string }[]): void {
    for (const { id, location } of records) {
      const link = this.#links.get(id)
      if (!link) continue
      // A link that has lost its cells is no internal one until it gets them back.
      if (this.#isInternal(location) === link.isInternal()) link.repair({ location })
      else this.addHyperlink({ ...link.toJSON(), location })
    }
  }

  /** Sheets may have appeared since. */
  recalcUnknownRefs(): void {
    for (const link of this.#links.values()) link.recalcUnknownRefs()
  }

  /** Another link of the cell may have taken this one's place there. */
  #clearCell(link: Hyperlink): void {
    const { row, col } = link
    if (this.#sheet.getCellProperty(row, col, 'link') !== link) return
    this.#sheet.setCellMeta(row, col, [['link', null]])
  }

  #isInternal(location: string): boolean {
    return this.#sheet.getWorkbook().formulas?.isInternalLocation(location) ?? false
  }

  #findAt(row: number, col: number): Hyperlink | undefined {
    const link = this.#sheet.getCellProperty(row, col, 'link')
    return link ? this.#links.get(link.getId()) : undefined
  }
}
