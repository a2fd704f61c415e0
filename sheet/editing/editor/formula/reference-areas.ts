import type { GridInstance } from '../../../grid/grid-instance.ts'
import { SelectionArea } from '../../../grid/selection/selection-area.ts'
import { HighlightRange } from '../../../range/highlight-range.ts'
import { PEER_COLORS } from '../../../shared/grid-look.ts'
import type { FormulaReference, FormulaRunList } from './formula-run-list.ts'

const looks = PEER_COLORS.map(color => ({
  className: 'formula-selection',
  color: `rgba(${color}, 0.05)`,
  borderStyle: `2px dashed rgb(${color})`,
}))

/**
 * Frames the cells that the formula refers to, each in the colour that it has in the text. Those of the
 * reference at the caret are filled, too.
 */
export class ReferenceAreas {
  readonly #grid: GridInstance
  #formula: FormulaRunList | null = null
  #atCaret: FormulaReference | undefined

  constructor(grid: GridInstance) {
    this.#grid = grid
  }

  show(formula: FormulaRunList | null, caret = -1): void {
    this.#formula = formula
    this.#atCaret = findReference(formula, caret)
    this.refresh()
  }

  moveCaret(caret: number): void {
    const reference = findReference(this.#formula, caret)
    if (reference === this.#atCaret) return
    this.#atCaret = reference
    this.refresh()
  }

  /** Also for when the grid shows another sheet: only references to that one are framed. */
  refresh(): void {
    const { sheetId, selections } = this.#grid
    const { formulaSelections } = selections
    const shown = this.#formula?.references.filter(
      ({ address }) => address.sheetInfo?.sheetId === sheetId,
    )
    const areas = (shown ?? []).map(reference => {
      const { from, to, type } = reference.address
      const area = new SelectionArea(looks[reference.color - 1]!)
      area.hasBackground = reference === this.#atCaret
      area.cellRange = new HighlightRange(from.row, from.col, to.row, to.col, type)
      return area
    })
    if (areas.length === 0 && formulaSelections.length === 0) return
    formulaSelections.splice(0, formulaSelections.length, ...areas)
    this.#grid.fastRender()
  }
}

function findReference(
  formula: FormulaRunList | null,
  caret: number,
): FormulaReference | undefined {
  return formula?.references.find(({ start, end }) => start < caret && caret <= end)
}
