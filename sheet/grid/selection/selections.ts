import { CopySelectionArea } from './copy-selection-area.ts'
import { HintSelection } from './hint-selection.ts'
import { SelectionArea } from './selection-area.ts'
import type { SelectionOwner } from './selection-set.ts'
import { UserSelection } from './user-selection.ts'

/** All that is marked over the cells, by what it is for. */
export interface GridSelections {
  readonly multiSelections: UserSelection
  readonly hintSelections: HintSelection
  /** What the formula that is being typed refers to. */
  readonly formulaSelections: SelectionArea[]
  /** Of others who look at the same workbook. */
  readonly onlinePeerSelections: SelectionArea[]
  /** What dragging the corner of a selection will fill. */
  readonly fill: SelectionArea
  /** The table that the filter in use belongs to. */
  readonly filter: SelectionArea
  readonly copy: CopySelectionArea
  /** For apps that edit rules: the grid itself leaves it empty. */
  readonly rule: SelectionArea
  /** All cells that one formula fills, the active cell among them. */
  readonly arrayFormula: SelectionArea
}

export function createSelections(grid: SelectionOwner): GridSelections {
  const frame = (className: string, borderStyle: string) =>
    new SelectionArea({ className, borderStyle })
  return {
    multiSelections: new UserSelection(grid),
    hintSelections: new HintSelection(),
    formulaSelections: [],
    onlinePeerSelections: [],
    fill: frame('fill-selection', '1px dashed #009959'),
    filter: frame('filter-selection', '1px solid #21CC76'),
    copy: new CopySelectionArea(),
    rule: frame('rule-selection', '2px solid #9CDCBE'),
    arrayFormula: frame('array-formula-selection', '2px solid #9CDCBE'),
  }
}

/** In the order in which they are shown. */
export function listAreas(selections: GridSelections): SelectionArea[] {
  return [
    ...selections.multiSelections.listShown(),
    ...selections.hintSelections.getAll(),
    ...selections.formulaSelections,
    selections.fill,
    selections.copy,
    selections.filter,
    ...selections.onlinePeerSelections,
    selections.rule,
    selections.arrayFormula,
  ]
}
