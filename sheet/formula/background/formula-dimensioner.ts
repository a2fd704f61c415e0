import type { Size } from '#common/size.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { Coord } from '../../range/coord.ts'
import { CellRangeRef } from '../../syntax/references.ts'
import { asComputing, dependenciesOf } from '../computing.ts'
import type { FormulaItem } from '../depend/formula-item.ts'
import { EvaluationLateError } from '../evaluate/evaluation-errors.ts'
import { measureList, noSize } from '../evaluate/matrix.ts'
import { shortTurn } from './growing-turns.ts'
import { TaskHandlerBase } from './task-handler.ts'

/** Works out how many cells the results of formulas fill. */
export class FormulaDimensioner extends TaskHandlerBase {
  readonly #workbook: Workbook
  /** By the ids of their sheets. */
  readonly #waiting = new Map<string, Set<FormulaItem>>()
  /** Formulas that were evaluated in the meantime, so that their values tell how large they are */
  readonly #calculated = new Set<FormulaItem>()

  constructor(workbook: Workbook) {
    super()
    this.#workbook = workbook
  }

  setNeedDimension(item: FormulaItem): void {
    // A formula that can only give a single value never fills other cells.
    if (item.canGiveArray === false) return
    item.needDimension = true
    const { sheetId } = item.sheet
    const items = this.#waiting.get(sheetId)
    if (items) items.add(item)
    else this.#waiting.set(sheetId, new Set([item]))
    this.fireAddEvent()
  }

  removeNeedDimension(item: FormulaItem): void {
    item.needDimension = false
    this.#waiting.get(item.sheet.sheetId)?.delete(item)
    this.#calculated.delete(item)
  }

  /** The formula was evaluated: `updateCalculated` will take its size from its value. */
  addCalculatedItem(item: FormulaItem): void {
    this.#calculated.add(item)
    this.fireAddEvent()
  }

  updateCalculated(): void {
    for (const item of this.#calculated) {
      if (item.needUpdate) continue
      const { height, width } = measureList(item.value)
      this.updateItemDimension(item, height, width)
    }
    this.#calculated.clear()
  }

  /** Works out the size now, if that isn't known. */
  checkArrayDimension(item: FormulaItem): void {
    if (!item.needDimension) return
    item.canGiveArray ??= asComputing(this.#workbook).getFormulaParser().canGiveArray(item.formula)
    const { height, width } = item.canGiveArray ? this.#measure(item) : noSize
    this.updateItemDimension(item, height, width)
    this.removeNeedDimension(item)
  }

  #measure({ formula, sheet, needUpdate, value }: FormulaItem): Size {
    if (!needUpdate) return measureList(value)
    const engine = asComputing(this.#workbook).getFormulaParser()
    return engine.execArrayDimension(formula, { sheetId: sheet.sheetId })
  }

  updateItemDimension(item: FormulaItem, height: number, width: number): void {
    if (!item.needDimension) return
    const { sheet, row, col } = item
    const old = item.spillRange?.getRange()
    // A single value has no size, and fills no other cells.
    if (height < 1 || width < 1) {
      if (old) item.setSpillRange(null)
      return
    }
    const area = new CellRangeRef({ row, col }, { row: row + height - 1, col: col + width - 1 })
    if (old?.equals(area)) return
    const container = dependenciesOf(sheet).getSpillContainer()
    // Without room for its result the formula's own cell showed an error, and may now show a value.
    const own = item.hasSpillError() ? [item.getPosition()] : []
    item.setSpillRange(container.getOrCreateFormulaRange(area))
    sheet.formula?.fireUpdateEvent([...own, ...listNewCells(item, area, old)])
  }

  override hasTask(): boolean {
    if (this.#calculated.size > 0) return true
    for (const items of this.#waiting.values()) if (items.size > 0) return true
    return false
  }

  /** The sheet that is shown comes first. */
  override *runTask(): Generator<undefined, void> {
    const current = this.#waiting.get(this.#workbook.getCurrentSheet()?.sheetId ?? '')
    const items = current?.size
      ? current
      : [...this.#waiting.values()].find(waiting => waiting.size > 0)
    for (const item of items ?? []) {
      this.#checkInTime(item)
      yield
    }
  }

  /** Where the size can't be told without long work, the whole formula is evaluated, and its value tells. */
  #checkInTime(item: FormulaItem): void {
    const { clock } = asComputing(this.#workbook).getFormulaParser().context
    try {
      clock.runTurn(shortTurn, () => this.checkArrayDimension(item))
    } catch (failure) {
      if (!(failure instanceof EvaluationLateError)) throw failure
      item.sheet.formula?.scheduleRecalculateItem(item)
    }
  }
}

/** The cells that the result didn't fill before, as far as the sheet has them */
function listNewCells(
  { sheet }: FormulaItem,
  { from, to }: CellRangeRef,
  old: CellRangeRef | undefined,
): Coord[] {
  const cells: Coord[] = []
  const [top, left, bottom, right] = sheet.getRangeBound(from, to)
  for (let row = top; row <= bottom; row++) {
    for (let col = left; col <= right; col++) {
      if (!old?.includes(row, col)) cells.push({ row, col })
    }
  }
  return cells
}
