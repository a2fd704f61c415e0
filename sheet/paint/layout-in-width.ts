import { getFontVariant } from '#office/text/cells/cell-fonts.ts'
import type { TextBlock } from '#office/text/cells/text-block.ts'
import { FilterDropdownButton, ValidationDropdownButton } from '../cell/dropdown-buttons.ts'
import { pivotIndentWidth } from '../cell/pivot-indent.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import { SheetConstants } from '../shared/constants.ts'
import { CELL_DEFAULTS } from '../shared/grid-look.ts'
import { closeLines, looseness } from './close-lines.ts'
import { leastLineSqueeze, leastSqueeze } from './fit-text.ts'
import { type DrawnText, layoutCell } from './layout-cell.ts'
import { measureLongestWord } from './longest-word.ts'
import type { MergedCellInfo } from './merged-areas.ts'
import { gridLineWidth, inset, textMargin } from './place-text.ts'
import type { RenderScene } from './render-scene.ts'

/** px between a button and the text beside it */
const buttonGap = 4
/** Shrunk texts show a letter for each px of their cell, and this many at least. More can't be told apart. */
const leastShrunk = 200
/** Letters. Longer texts aren't laid out again to save a line. */
const mostSaved = 500

type CellEnd = Pick<MergedCellInfo, 'endRow' | 'endCol'>

/**
 * Lays out the text of a cell, broken into the lines that it has between the cell's sides. `end` is where the merged
 * cell ends, or the cell itself; `longest` is how many letters are laid out at most.
 */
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

/** Of a cell in a single row, `roomHeight` is how many px its lines may take together; by default any row's. */
function layoutLoosely(
  scene: RenderScene,
  row: number,
  col: number,
  { endRow, endCol }: CellEnd,
  longest: number,
  roomHeight?: number,
): DrawnText | null {
  const { sheet, rows, cols, filterPadding } = scene
  const pivot = sheet.getCellProperty(row, col, 'pivot')
  const hasFilter = pivot ? pivot.filterBtn !== 'None' : Boolean(filterPadding?.has(row, col))
  const { wrap, indent, rotation, shrinks } = sheet.getComputedCellStyle(row, col).getAlignment()
  // Merged cells may be higher than any row.
  const height =
    row < endRow ? Math.max(rows.sizeOfAll(row, endRow), SheetConstants.MAX_ROW_HEIGHT) : roomHeight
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

  let room = cols.sizeOfAll(col, endCol) - gridLineWidth - pivotIndentWidth(pivot)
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
