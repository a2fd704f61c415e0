import { getFontVariant } from '#office/text/cells/cell-fonts.ts'
import { FilterDropdownButton, ValidationDropdownButton } from '../cell/dropdown-buttons.ts'
import { pivotIndentWidth } from '../cell/pivot-cell-meta.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import { CELL_DEFAULTS } from '../shared/grid-look.ts'
import { leastSqueeze } from './fit-text.ts'
import { layoutCell, mostTextHeight } from './layout-cell.ts'
import { measureLongestWord } from './longest-word.ts'
import { isMergedStart, type MergedCellInfo } from './merged-areas.ts'
import { textMargin } from './place-text.ts'
import type { RenderScene } from './render-scene.ts'
import type { MeasuredHeight } from './render-types.ts'
import { findTextHeight } from './turned-text.ts'

/** px between a button and the text beside it */
const buttonGap = 4

/** Lays out the texts of all cells that are drawn, and tells how high they make their rows. */
export function measureTexts(scene: RenderScene): MeasuredHeight[] {
  const { sheet, rows, cols, merged, texts } = scene
  const heights: MeasuredHeight[] = []
  texts.length = 0
  for (let rowPlace = 0; rowPlace < rows.count; rowPlace++) {
    const row = rows.indices[rowPlace]!
    let highest: MeasuredHeight | undefined
    for (let colPlace = 0; colPlace < cols.count; colPlace++) {
      const col = cols.indices[colPlace]!
      const area = merged.at(rowPlace, colPlace)
      if (area && !isMergedStart(area, rowPlace, colPlace)) {
        texts.push(null)
        continue
      }
      const textRow = area?.startRow ?? row
      const textCol = area?.startCol ?? col
      const text = layoutInWidth(scene, textRow, textCol, area ?? { endRow: row, endCol: col })
      texts.push(text)
      if (!text || (area && !isAloneIn(scene, area, row))) continue
      const { rotation } = sheet.getComputedCellStyle(textRow, textCol).getAlignment()
      const height = findTextHeight(text.block, rotation) + textMargin
      if (!highest || height > highest.height) highest = { row, col: textCol, height }
    }
    if (highest) heights.push(highest)
  }
  return heights
}

/** Whether the merged cell shows no other row, here or further down. */
function isAloneIn({ rows }: RenderScene, area: MergedCellInfo, row: number): boolean {
  return (
    area.startRowIndex === area.endRowIndex &&
    rows.sizeOfAll(area.startRow, area.endRow) === rows.sizeOf(row)
  )
}

function layoutInWidth(
  scene: RenderScene,
  row: number,
  col: number,
  { endRow, endCol }: Pick<MergedCellInfo, 'endRow' | 'endCol'>,
) {
  const { sheet, rows, cols, filterPadding } = scene
  const pivot = sheet.getCellProperty(row, col, 'pivot')
  const hasFilter = pivot ? pivot.filterBtn !== 'None' : Boolean(filterPadding?.has(row, col))
  const { wrap, indent, rotation } = sheet.getComputedCellStyle(row, col).getAlignment()
  // Merged cells may be higher than any row.
  const height = row < endRow ? Math.max(rows.sizeOfAll(row, endRow), mostTextHeight) : undefined
  if (wrap !== 'wrap' || rotation === 'stacked') {
    return layoutCell(sheet, row, col, { isBold: hasFilter, height })
  }
  if (rotation) {
    // A row that is as high as its texts can't tell them where to break.
    const isFixed = row < endRow || sheet.getDataModel().getRowInfo(row)?.h
    const width = isFixed ? rows.sizeOfAll(row, endRow) - textMargin : undefined
    return layoutCell(sheet, row, col, { isBold: hasFilter, width })
  }

  let room = cols.sizeOfAll(col, endCol) - 1 - pivotIndentWidth(pivot)
  room -= (indent ?? 0) * CELL_DEFAULTS.INDENT
  if (hasFilter) room -= FilterDropdownButton.getPadding() + buttonGap
  else if (!pivot && sheet.getValidationPlugin()?.hasDropdown(row, col)) {
    room -= ValidationDropdownButton.getPadding() + buttonGap
  } else room -= 2 * buttonGap
  const width = findWrapWidth(sheet, row, col, room, hasFilter)
  return layoutCell(sheet, row, col, { isBold: hasFilter, width, height })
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
  const word = measureLongestWord(desc, font)
  return word > room && word * leastSqueeze <= room ? word : room
}
