import type { Sheet } from '../../model/cells/sheet.ts'
import type { NameContainer } from '../../model/names/name-container.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import type { FormulaRef, PlacedRef, RefContainers } from '../../syntax/references.ts'
import type { DependentItem } from './dependent-item.ts'
import { type ChangedDependents, findDependents } from './find-dependents.ts'
import { FormulaItem } from './formula-item.ts'
import { type FormulaRange, listRangesAt } from './formula-range.ts'
import type { FormulaUnitItem } from './formula-unit-item.ts'
import {
  CellRangeContainer,
  ColRangeContainer,
  createFormulaRange,
  RowRangeContainer,
} from './range-containers.ts'
import type { RuleDependent } from './rule-items.ts'

/** All that reads some ranges, each once. */
export interface Dependents {
  readonly deps: readonly DependentItem[]
  /** Rules and charts, which hear that values have changed. */
  readonly conds: readonly RuleDependent[]
  /** Rules, charts and links, whose texts follow the cells that they name. */
  readonly units: readonly FormulaUnitItem[]
  /** The formulas whose results fill some of the cells. */
  readonly spills: ReadonlySet<FormulaItem>
}

/** Finds the readers of a reference of its own kind. */
interface RangeSource {
  getOrCreateFormulaRange(ref: FormulaRef): FormulaRange
}

/**
 * Knows who reads which cells of one sheet. What a formula names is kept with the sheet that it reads,
 * not with its own.
 */
export class FormulaDepManager implements RefContainers<RangeSource> {
  readonly container = new CellRangeContainer(createFormulaRange)
  readonly rowContainer = new RowRangeContainer(createFormulaRange)
  readonly colContainer = new ColRangeContainer(createFormulaRange)
  /** The cells that formulas fill. */
  readonly spillContainer = new CellRangeContainer(createFormulaRange)
  /** Who uses the defined names. All sheets share it. */
  readonly nameContainer: NameContainer

  constructor(workbook: Workbook) {
    this.nameContainer = workbook.getNameManager().getContainer()
  }

  // References find the container of their kind by these.
  getContainer(): CellRangeContainer {
    return this.container
  }

  getRowContainer(): RowRangeContainer {
    return this.rowContainer
  }

  getColContainer(): ColRangeContainer {
    return this.colContainer
  }

  getSpillContainer(): CellRangeContainer {
    return this.spillContainer
  }

  getNameContainer(): NameContainer {
    return this.nameContainer
  }

  getOrCreateFormulaRange(ref: PlacedRef): FormulaRange {
    return ref.getContainer<RangeSource>(this).getOrCreateFormulaRange(ref)
  }

  /** The ranges that include a cell. */
  matchFormulaRanges(row: number, col: number, sheetName: string): FormulaRange[] {
    return listRangesAt(this, row, col, sheetName)
  }

  /** As `matchFormulaRanges`; a range may come several times. */
  forEachAt(
    row: number,
    col: number,
    sheetName: string,
    visit: (range: FormulaRange) => void,
  ): void {
    this.container.forEachAt(row, col, visit)
    this.rowContainer.forEachAt(row, col, visit)
    this.colContainer.forEachAt(row, col, visit)
    this.nameContainer.forEachAt(row, col, sheetName, visit)
    this.spillContainer.forEachAt(row, col, visit)
  }

  /**
   * What must be worked out anew when the cells of the sheet changed. Apps pass the workbook, too, which the sheet
   * knows.
   */
  getDependencies(
    _workbook: Workbook,
    sheet: Sheet,
    cells: Iterable<Readonly<Coord>>,
  ): ChangedDependents {
    return findDependents(sheet, cells)
  }

  /** What reads any of these cells by naming a range of cells. */
  getItemsByCoords(coords: Iterable<Readonly<Coord>>): Dependents {
    const ranges = new Set<FormulaRange>()
    for (const { row, col } of coords) {
      this.container.forEachAt(row, col, range => ranges.add(range))
    }
    return gatherDependents(ranges)
  }

  /** What reads anything in these rows or columns. */
  getRefItemsToRowCol(axis: Axis, first: number, last: number): Dependents {
    return axis === 'row'
      ? this.getRefItemsToRow(first, last)
      : this.getRefItemsToColumn(first, last)
  }

  getRefItemsToRow(first: number, last: number): Dependents {
    return gatherDependents(
      this.#listContainers().flatMap<FormulaRange>(one => one.getRefItemsToRow(first, last)),
    )
  }

  getRefItemsToColumn(first: number, last: number): Dependents {
    return gatherDependents(
      this.#listContainers().flatMap<FormulaRange>(one => one.getRefItemsToColumn(first, last)),
    )
  }

  /** What other sheets have that reads this one. Names count for every sheet. */
  getNotMyOwnItems(sheet: Sheet): {
    items: FormulaItem[]
    conds: RuleDependent[]
    units: FormulaUnitItem[]
  } {
    const { deps, conds, units } = gatherDependents([
      ...this.#listOwnRanges(),
      ...this.nameContainer.getAllFormulaRanges(),
    ])
    return {
      items: deps.filter(isFormulaItem).filter(item => item.sheet !== sheet),
      conds: conds.filter(cond => cond.sheet !== sheet),
      units: units.filter(unit => unit.getSheet() !== sheet),
    }
  }

  /** Whose texts may have the name of this sheet. */
  getRenameRelatedItems(): { deps: FormulaItem[]; units: readonly FormulaUnitItem[] } {
    const { deps, units } = gatherDependents(this.#listOwnRanges())
    return { deps: deps.filter(isFormulaItem), units }
  }

  #listOwnRanges(): FormulaRange[] {
    return [
      ...this.container.getAllFormulaRanges(),
      ...this.rowContainer.getAllFormulaRanges(),
      ...this.colContainer.getAllFormulaRanges(),
    ]
  }

  #listContainers() {
    return [
      this.container,
      this.rowContainer,
      this.colContainer,
      this.nameContainer,
      this.spillContainer,
    ]
  }
}

function isFormulaItem(item: DependentItem): item is FormulaItem {
  return item instanceof FormulaItem
}

function gatherDependents(ranges: Iterable<FormulaRange>): Dependents {
  const deps = new Set<DependentItem>()
  const conds = new Set<RuleDependent>()
  const units = new Set<FormulaUnitItem>()
  const spills = new Set<FormulaItem>()
  for (const range of ranges) {
    range.forEachItem(item => deps.add(item))
    range.forEachCond(cond => conds.add(cond))
    for (const unit of range.getRegisteredUnits()) units.add(unit)
    const spill = range.getSpillItem()
    if (spill) spills.add(spill)
  }
  return { deps: [...deps], conds: [...conds], units: [...units], spills }
}
