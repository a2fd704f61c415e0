import type { GridInstance } from '../../../grid/grid-instance.ts'
import { SelectionArea } from '../../../grid/selection/selection-area.ts'
import { HighlightRange } from '../../../model/range/highlight-range.ts'
import { PEER_COLORS } from '../../../shared/grid-look.ts'
import type { FormulaRunList } from './formula-run-list.ts'

const looks = PEER_COLORS.map(color => ({
  className: 'formula-selection',
  borderStyle: `2px dashed rgb(${color})`,
}))

/** Frames the cells that the formula refers to, each in the colour that it has in the text. */
export function showReferences(hot: GridInstance, formula: FormulaRunList | null): void {
  const { formulaSelections } = hot.selections
  const shown = formula?.references.filter(one => one.address.sheetInfo?.sheetId === hot.sheetId)
  const areas = (shown ?? []).map(({ address: { from, to, type }, color }) => {
    const area = new SelectionArea(looks[color - 1]!)
    area.cellRange = new HighlightRange(from.row, from.col, to.row, to.col, type)
    return area
  })
  if (areas.length === 0 && formulaSelections.length === 0) return
  formulaSelections.splice(0, formulaSelections.length, ...areas)
  hot.fastRender()
}
