import { type CellFont, getFontVariant } from '#office/text/cells/cell-fonts.ts'
import type { TextBlock } from '#office/text/cells/text-block.ts'
import { FilterDropdownButton, ValidationDropdownButton } from '../cell/dropdown-buttons.ts'
import { pivotIndentWidth } from '../cell/pivot-indent.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import { isRichText } from '../model/style/rich-text.ts'
import { SheetConstants } from '../shared/constants.ts'
import { isEmptyValue } from '../shared/empty-value.ts'
import { CELL_DEFAULTS } from '../shared/grid-look.ts'
import { closeLines, looseness } from './close-lines.ts'
import { leastLineSqueeze, leastSqueeze } from './fit-text.ts'
import { type DrawnText, layoutCell, longestLine } from './layout-cell.ts'
import { measureLongestWord } from './longest-word.ts'
import { isMergedStart, type MergedCellInfo } from './merged-areas.ts'
import { inset, textMargin } from './place-text.ts'
import type { RenderScene } from './render-scene.ts'
import type { MeasuredHeight } from './render-types.ts'
import { findTextHeight } from './turned-text.ts'

/** px between a button and the text beside it */
const buttonGap = 4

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
/** Shrunk texts show a letter for each px of their cell, and this many at least. More can't be told apart. */
const leastShrunk = 200
/** How many letters take as long as the start of a part with a font of its own */
const lettersPerPart = 20
/**
 * Letters in cells beside the view that one render lays out. Beyond them rows may still grow when
 * these come into it.
 */
const mostBeside = 50_000
/** Letters. Longer texts aren't laid out again to save a line. */
const mostSaved = 500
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
      const isLine = wrap !== 'wrap' && !isRichText(value)
      // All lines in a font are equally high.
      if (isLine && lineFonts.has(style.getFont())) return
      const area = sheet.getMergePlugin()?.getMergedRange(row, col)
      const isAlone = !area || (area.from.row === area.to.row && area.from.col === col)
      if (rotation || !isAlone) return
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

type CellEnd = Pick<MergedCellInfo, 'endRow' | 'endCol'>

/** With the lines that the text has between the sides of its cell. */
export function layoutInWidth(
  scene: RenderScene,
  row: number,
  col: number,
  end: CellEnd,
  longest: number,
): DrawnText | null {
  const { sheet } = scene
  // Rows that are as high as their texts have none.
  const ownHeight = sheet.getDataModel().getRowInfo(row)?.h
  const { rotation, shrinks } = sheet.getComputedCellStyle(row, col).getAlignment()
  if (!ownHeight || row < end.endRow || rotation || shrinks) {
    return layoutLoosely(scene, row, col, end, longest)
  }
  const text = layoutLoosely(scene, row, col, end, longest, looseness * ownHeight)
  if (!text) return null
  const block = closeLines(text.block, ownHeight)
  const isCut = block.getHeight() > ownHeight && text.desc.v.length < mostSaved
  return { ...text, block: (isCut && saveLine(scene, row, col, text, ownHeight)) || block }
}

/** What `saveLine` found for a text, by its lines in the width of its cell */
const saved = new WeakMap<
  TextBlock,
  { readonly height: number; readonly block: TextBlock | null }
>()

/**
 * Lays out a text again that has one line too many for its row. The row is as high as the text was on its author's
 * device, where the letters were a little narrower: drawn so here, too, they may need a line less. Null where that
 * doesn't help.
 */
function saveLine(
  { sheet, filterPadding }: RenderScene,
  row: number,
  col: number,
  { desc, block }: DrawnText,
  height: number,
): TextBlock | null {
  const known = saved.get(block)
  if (known?.height === height) return known.block
  const width = desc.laidOut?.width
  const layoutWider = (squeeze: number): TextBlock | null => {
    if (width === undefined) return null
    const text = layoutCell(sheet, row, col, {
      isBold: filterPadding?.has(row, col),
      width: Math.floor(width / squeeze),
      height: looseness * height,
      isTrial: true,
    })
    const wider = text && closeLines(text.block, height)
    return wider && wider.getHeight() <= height ? wider : null
  }
  const fitting = layoutWider(leastSqueeze) ?? layoutWider(leastLineSqueeze)
  saved.set(block, { height, block: fitting })
  return fitting
}

/** The height is that of the room for its lines, where it is known. */
function layoutLoosely(
  scene: RenderScene,
  row: number,
  col: number,
  { endRow, endCol }: CellEnd,
  longest: number,
  ownHeight?: number,
): DrawnText | null {
  const { sheet, rows, cols, filterPadding } = scene
  const pivot = sheet.getCellProperty(row, col, 'pivot')
  const hasFilter = pivot ? pivot.filterBtn !== 'None' : Boolean(filterPadding?.has(row, col))
  const { wrap, indent, rotation, shrinks } = sheet.getComputedCellStyle(row, col).getAlignment()
  // Merged cells may be higher than any row.
  const height =
    row < endRow ? Math.max(rows.sizeOfAll(row, endRow), SheetConstants.MAX_ROW_HEIGHT) : ownHeight
  if (wrap !== 'wrap' || rotation === 'stacked') {
    const readable = shrinks ? Math.max(cols.sizeOfAll(col, endCol), leastShrunk) : longest
    const most = Math.min(longest, readable)
    return layoutCell(sheet, row, col, { isBold: hasFilter, height, longest: most })
  }
  if (rotation) {
    // A row that is as high as its texts can't tell them where to break.
    const isFixed = row < endRow || sheet.getDataModel().getRowInfo(row)?.h
    const width = isFixed ? rows.sizeOfAll(row, endRow) - textMargin : undefined
    return layoutCell(sheet, row, col, { isBold: hasFilter, width, longest })
  }

  let room = cols.sizeOfAll(col, endCol) - 1 - pivotIndentWidth(pivot)
  room -= (indent ?? 0) * CELL_DEFAULTS.INDENT
  if (hasFilter) room -= FilterDropdownButton.getPadding() + buttonGap
  else if (!pivot && sheet.getValidationPlugin()?.hasDropdown(row, col)) {
    room -= ValidationDropdownButton.getPadding() + buttonGap
  } else {
    // Lines end where those of other programs do, or they wouldn't fit into the heights that files give.
    room -= inset
  }
  const width = findWrapWidth(sheet, row, col, room, hasFilter)
  return layoutCell(sheet, row, col, { isBold: hasFilter, width, height, longest })
}

/** A word that is hardly longer than the line isn't broken: its letters are drawn narrower. */
function findWrapWidth(
  sheet: Sheet,
  row: number,
  col: number,
  room: number,
  isBold: boolean,
): number {
  const desc = sheet.getCellTextDesc(row, col)
  if (!desc?.v) return room
  const font = getFontVariant(sheet.getComputedCellStyle(row, col).getFont(), isBold)
  const word = measureLongestWord(desc, font, room)
  return word > room && word * leastSqueeze <= room ? word : room
}
