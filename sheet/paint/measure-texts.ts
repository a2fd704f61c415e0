import type { CellFont } from '#office/text/cells/cell-fonts.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import { isRichText } from '../model/style/rich-text.ts'
import { SheetConstants } from '../shared/constants.ts'
import { isEmptyValue } from '../shared/empty-value.ts'
import { longestLine } from './layout-cell.ts'
import { layoutInWidth } from './layout-in-width.ts'
import { isMergedStart, type MergedCellInfo } from './merged-areas.ts'
import { textMargin } from './place-text.ts'
import type { RenderScene } from './render-scene.ts'
import type { MeasuredHeight } from './render-types.ts'
import { findTextHeight } from './turned-text.ts'

/** Letters that are laid out of all cells in view. Beyond them each cell shows the first `leastLetters` alone. */
const mostLetters = 1_000_000
const leastLetters = 500
/**
 * From Hebrew and Arabic to Thai and Burmese, and Khmer: what such letters look like depends on
 * those around them.
 */
const joinedLetters = /[\u0590-\u109f\u1780-\u17ff]/
/** How many other letters take as long to lay out as one letter of a text with such ones */
const joinedWeight = 5
/** How many letters take as long as the start of a part with a font of its own */
const lettersPerPart = 20
/**
 * Letters in cells beside the view that one render lays out. Beyond them rows may still grow when
 * these come into it.
 */
const mostBeside = 50_000
/** How many letters take as long as measuring a font for the first time */
const lettersPerFont = 500

/**
 * Lays out the texts of all cells that are drawn, and tells how high they make their rows. Ends where the rows
 * are as high as `enough`, in px: those below will have moved out of the view.
 */
export function measureTexts(
  scene: RenderScene,
  enough = Number.POSITIVE_INFINITY,
): MeasuredHeight[] {
  const { sheet, rows } = scene
  const heights: MeasuredHeight[] = []
  scene.texts.length = 0
  let letters = 0
  let filled = 0
  let beside = 0
  const fontsBeside = new Set<CellFont>()
  for (let rowPlace = 0; rowPlace < rows.count; rowPlace++) {
    const row = rows.indices[rowPlace]!
    const isFixed = Boolean(sheet.getDataModel().getRowInfo(row)?.h)
    let highest: MeasuredHeight | undefined
    if (!isFixed && beside < mostBeside && !sheet.renderCache?.isMeasured(row)) {
      const outside = measureBeside(scene, row, fontsBeside)
      highest = outside.highest
      beside += outside.letters
    }
    const inView = measureInView(scene, rowPlace, mostLetters - letters)
    letters += inView.letters
    if (!highest || (inView.highest && inView.highest.height > highest.height)) {
      highest = inView.highest
    }
    if (highest) heights.push(highest)
    const height = isFixed || !highest ? rows.sizeOf(row) : highest.height
    filled += Math.min(height, SheetConstants.MAX_ROW_HEIGHT)
    if (filled >= enough) break
  }
  return heights
}

interface MeasuredRow {
  /** The cell whose text makes the row highest */
  readonly highest: MeasuredHeight | undefined
  /** How many letters were laid out, or what took as long */
  readonly letters: number
}

/** Adds the texts of the row's cells in view to the scene. `lettersLeft` may be negative. */
function measureInView(scene: RenderScene, rowPlace: number, lettersLeft: number): MeasuredRow {
  const { sheet, rows, cols, merged, texts } = scene
  const row = rows.indices[rowPlace]!
  let highest: MeasuredHeight | undefined
  let letters = 0
  for (let colPlace = 0; colPlace < cols.count; colPlace++) {
    const area = merged.at(rowPlace, colPlace)
    if (area && !isMergedStart(area, rowPlace, colPlace)) {
      texts.push(null)
      continue
    }
    const col = area?.startCol ?? cols.indices[colPlace]!
    const textRow = area?.startRow ?? row
    const longest = Math.max(lettersLeft - letters, leastLetters)
    const text = layoutInWidth(scene, textRow, col, area ?? { endRow: row, endCol: col }, longest)
    letters += countLetters(sheet, textRow, col, longest)
    texts.push(text)
    if (!text || (area && !isAloneIn(scene, area, row))) continue
    const { rotation } = sheet.getComputedCellStyle(textRow, col).getAlignment()
    const height = findTextHeight(text.block, rotation) + textMargin
    if (!highest || height > highest.height) highest = { row, col, height }
  }
  return { highest, letters }
}

/**
 * Measures the cells beside the view, for a row that is seen for the first time: so it has its full height before
 * people scroll to them.
 */
function measureBeside(scene: RenderScene, row: number, fonts: Set<CellFont>): MeasuredRow {
  const { sheet, cols } = scene
  let highest: MeasuredHeight | undefined
  let letters = 0
  const lineFonts = new Set<CellFont>()
  sheet
    .getDataModel()
    .getRow(row)
    ?.forEach((cell, col) => {
      const { value } = cell
      // Formulas are computed when they come into view.
      if (letters > mostBeside || isEmptyValue(value) || cell.getFormulaItem()) return
      const isInView = cols.placeOf(col) >= 0
      if (isInView || cols.sizeOf(col) === 0) return
      const style = sheet.getComputedCellStyle(row, col)
      const { wrap, rotation } = style.getAlignment()
      const isLine = wrap !== 'wrap' && !rotation && !isRichText(value)
      // All lines in a font are equally high.
      if (isLine && lineFonts.has(style.getFont())) return
      const area = sheet.getMergePlugin()?.getMergedRange(row, col)
      const isAlone = !area || (area.from.row === area.to.row && area.from.col === col)
      if (!isAlone) return
      if (isLine) lineFonts.add(style.getFont())
      const end = { endRow: row, endCol: area?.to.col ?? col }
      const text = layoutInWidth(scene, row, col, end, mostBeside)
      letters += countLetters(sheet, row, col, mostBeside)
      if (!fonts.has(style.getFont())) letters += lettersPerFont
      fonts.add(style.getFont())
      const height = text ? findTextHeight(text.block, rotation) + textMargin : 0
      if (height > (highest?.height ?? 0)) highest = { row, col, height }
    })
  return { highest, letters }
}

function countLetters(sheet: Sheet, row: number, col: number, longest: number): number {
  const text = sheet.getCellTextDesc(row, col)?.v ?? ''
  const { length } = text
  // Few cells have so much to say that it counts.
  if (length <= leastLetters) return length
  const value = sheet.getDataAtCell(row, col)
  const parts = isRichText(value) ? value.v.length * lettersPerPart : 0
  const { wrap } = sheet.getComputedCellStyle(row, col).getAlignment()
  const read = Math.min(length + parts, wrap === 'wrap' ? longest : longestLine)
  return joinedLetters.test(text) ? read * joinedWeight : read
}

/** Whether the merged cell shows no other row, here or further down. */
function isAloneIn({ rows }: RenderScene, area: MergedCellInfo, row: number): boolean {
  return (
    area.startRowIndex === area.endRowIndex &&
    rows.sizeOfAll(area.startRow, area.endRow) === rows.sizeOf(row)
  )
}
