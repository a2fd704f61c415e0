/*
 * Turns a range of cells into a plain block of data and writes such a block over a target range.
 * Reading is left to `copyBlock`; writing goes part by part through the sheet's controllers, and a
 * part that the block lacks leaves the target as it is. A `FillTarget` says which cell of the
 * block comes to which cell of the target. A `direction` means that the block is filled on from
 * its own place, no direction that it is pasted. The merges have to stand before the values are
 * listed, so the look is set first.
 */
import type { Sheet } from '../../model/cells/sheet.ts'
import { isUnstyled } from '../../model/control/sheet/range-format.ts'
import type { CopiedFormat, FillData, FillDirection } from '../../model/plugin/editing-plugins.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import type { Autofill } from '../../model/plugin/sheet-plugins.ts'
import type { BorderChange } from '../../model/style/border-patterns.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import type { Coord } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { createId } from '../../shared/create-id.ts'
import { type CopiedBlock, copyBlock } from './copied-block.ts'
import { fillConditionalFormats, fillValidations } from './fill-rules.ts'
import { FillTarget } from './fill-target.ts'
import { listFilledValues } from './fill-values.ts'

/**
 * Null, false and empty text all count as blank, and so does a matrix without rows.
 */
const isBlank = (matrix: readonly (readonly unknown[])[]) =>
  matrix.every(line => line.every(value => !value))

/** Reads what a block of cells holds, and repeats or continues it over another. */
export class FillPlugin extends SheetPlugin implements Autofill {
  constructor(sheet: Sheet) {
    super(sheet, 'orliAutofill')
  }

  getAutofillData(
    range: SheetRange,
    isSkipped: (row: number) => boolean,
    source: string,
  ): CopiedBlock {
    // A cut block also carries its comments, and its formulas later arrive unchanged instead of
    // being shifted.
    return copyBlock(this.sheet, range, isSkipped, source === 'cut')
  }

  populateAutofillData(
    from: Coord,
    to: Coord,
    given: FillData,
    direction?: FillDirection,
    source?: string,
  ): void {
    // Callers may hand in a block with parts missing, so each part is checked before it is used.
    const block = given as Partial<CopiedBlock> & FillData
    const range = new SheetRange(from.row, from.col, to.row, to.col)
    const target = this.#findTarget(range, direction, source)
    const { controller } = this.sheet
    const { data = [], format, notes, hyperlink, validation, cf, comment } = block
    // A fill in a direction leaves the target's merged cells. A pasted block brings its own.
    if (block.mergeRanges && !direction) controller._unmergeOverlaps(range, source)
    if (format) this.#setLook(target, block, source)
    // This follows `#setLook`, which merges cells: `listFilledValues` gives null to cells that a
    // merge hides, and has to see the new merges for that.
    if (data.length > 0) {
      controller.setDataAtCell(listFilledValues(this.sheet, target, block), source)
    }
    // A matrix of nothing but nulls still has a length, so it gets through here and clears the
    // notes of the target. The same holds for the links.
    if (notes?.length) this.#setNotes(target, notes, source)
    if (hyperlink?.length) this.#setLinks(target, hyperlink)
    // An empty list of rules still takes away the target's own validation; undefined leaves it
    // alone. The conditional formats below work the same way.
    if (validation) fillValidations(this.sheet, target, validation, data)
    if (cf) fillConditionalFormats(this.sheet, target, cf, data)
    if (comment?.length) this.#pasteComments(range.getTopLeftCorner(), block, comment)
  }

  fillNumberFormat(
    from: Coord,
    to: Coord,
    code: string | null | readonly (readonly (string | null)[])[],
    direction?: FillDirection,
    source?: string,
  ): void {
    // A single code becomes a block of one cell, which `spread` then repeats over the whole
    // target.
    const codes = Array.isArray(code) ? code : [[code as string | null]]
    const range = new SheetRange(from.row, from.col, to.row, to.col)
    // All rows of the range are passed on, so rows hidden by a filter get the number format too.
    const target = new FillTarget(range, range.listRows(), direction)
    this.sheet.controller.setFormat(target.spread(codes), true, source)
  }

  /** The merged cells of the copy, repeated as often as they fit in wholly, with no hidden row in them. */
  getMappingMergeRanges(
    from: Coord,
    to: Coord,
    mergeCells: NonNullable<CopiedFormat['mergeCells']>,
    direction: FillDirection,
    source?: string,
  ): readonly (readonly [RangeJson])[] {
    const range = new SheetRange(from.row, from.col, to.row, to.col)
    const target = this.#findTarget(range, direction, source)
    const areas = target.listAreas()
    return target.spread(mergeCells).flatMap(([row, col, size]) => {
      if (!size) return []
      // `size` holds rows and columns, and the range includes its last line, hence the -1. With a
      // two-row merge at the top of a two-row block, filled down over rows 10 to 14, corners come
      // to rows 10, 12 and 14. The last would reach row 15, lies in no area and is dropped.
      const merged = new SheetRange(row, col, row + size[0] - 1, col + size[1] - 1)
      return areas.some(area => area.includesRange(merged)) ? [[merged.toArray()] as const] : []
    })
  }

  /** Only a fill leaves out hidden rows. `SourcePlacer` has fitted pasted blocks in between them already. */
  #findTarget(range: SheetRange, direction?: FillDirection, source?: string): FillTarget {
    const rows = range.listRows()
    const filled = source === 'autofill' ? rows.filter(row => !this.sheet.isFilteredRow(row)) : rows
    return new FillTarget(range, filled, direction)
  }

  #setLook(
    target: FillTarget,
    { format, mergeRanges, mergedBorders }: Partial<CopiedBlock>,
    source?: string,
  ): void {
    const { controller } = this.sheet
    const { font, fill, alignment, border, numberFormat, quotePrefix } = format ?? {}
    // Most blocks have no look and come to cells without one. To check that is faster than to set it.
    const isPlainTarget = isUnstyled(this.sheet, target.range)
    // A blank matrix is skipped just where the target has no style either. Over styled cells it
    // has to be written, as its nulls replace what is there.
    const set = <Value>(
      matrix: readonly (readonly Value[])[] | undefined,
      write: (rows: [number, number, Value][]) => void,
    ) => {
      if (!matrix?.length || (isPlainTarget && isBlank(matrix))) return
      write(target.spread(matrix))
    }
    set(font, rows => controller.setFont(rows, true, source))
    set(fill, rows => controller.setFill(rows, true, source))
    set(alignment, rows => controller.setAlignment(rows, true, source))
    set(border, rows =>
      controller.setBorder(
        rows.map(([row, col, value]) => [row, col, value?.b ?? null]),
        true,
        source,
      ),
    )
    set(numberFormat, rows =>
      controller.setFormat(
        rows.map(([row, col, value]) => [row, col, value?.fc ?? null]),
        true,
        source,
      ),
    )
    set(quotePrefix, rows => controller.setQuotePrefix(rows, true, source))
    // These come after the borders of the single cells, so that they have the last word where both
    // set the same cell.
    if (Array.isArray(mergedBorders)) {
      controller.setBorder(mergedBorders as BorderChange[], true, source)
    }
    for (const [range] of mergeRanges ?? []) {
      controller.mergeCells(SheetRange.fromArray(range), source)
    }
  }

  #setNotes(target: FillTarget, notes: CopiedBlock['notes'], source: string | undefined): void {
    const { controller } = this.sheet
    // Without a note to set, the areas are cleared as wholes, which spares an entry for each cell.
    // Both ways leave out the rows that the target leaves out.
    if (isBlank(notes)) {
      for (const area of target.listAreas()) controller.removeRangeNotes(area, source)
    } else {
      controller.setNote(target.spread(notes), source)
    }
  }

  #setLinks(target: FillTarget, links: CopiedBlock['hyperlink']): void {
    const { controller } = this.sheet
    // Old links go even if the block has none. Below, cells without a link can then simply be
    // passed over.
    for (const area of target.listAreas()) controller.removeRangeInternalLink(area)
    if (isBlank(links)) return
    for (const [row, col, link] of target.spread(links)) {
      // One link of the block may come to several cells, so each gets an id of its own. The new
      // id, row and column stand after the spread because they must replace those of the copied
      // link.
      if (link) controller.addInternalLink({ ...link, id: createId(), row, col })
    }
  }

  #pasteComments(
    { row: top, col: left }: Coord,
    block: Partial<CopiedBlock>,
    comments: CopiedBlock['comment'],
  ): void {
    // Comments keep their place on the sheet they came from, so they are shifted by the distance
    // between the two corners. From a block at row 3, column 1, pasted at row 10, column 4, a
    // comment at row 5, column 2 comes to row 12, column 5. They are placed once, however often
    // the block is repeated.
    const rowOffset = top - (block.rows?.[0] ?? top)
    const colOffset = left - (block.left ?? left)
    const { commentController } = this.sheet.getWorkbook().getController()
    commentController.pasteCommentFromJson(
      comments.map(json => ({
        ...json,
        sheetId: this.sheet.sheetId,
        row: json.row + rowOffset,
        col: json.col + colOffset,
      })),
    )
  }
}
