import type { DataField } from '../table/field-layout.ts'
import { isPivotShowAs, type PivotShowAs } from '../values/pivot-kinds.ts'
import { divisionError } from './aggregate.ts'
import type { AxisNode } from './axis-tree.ts'
import { compareWithItem, isComparison } from './compare-with-item.ts'
import type { Measure, PivotCalculation } from './pivot-calculation.ts'

type Nodes = readonly [row: AxisNode, col: AxisNode]
type FindBase = (row: AxisNode, col: AxisNode, all: Nodes) => Nodes

/** For each way to show parts: where the value stands that makes 100 % */
const bases: Readonly<Record<Exclude<PivotShowAs, 'normal' | 'index'>, FindBase>> = {
  percentOfTotal: (_row, _col, all) => all,
  percentOfRow: (row, _, [, allCols]) => [row, allCols],
  percentOfCol: (_, col, [allRows]) => [allRows, col],
  percentOfParentRow: (row, col) => [row.parent ?? row, col],
  percentOfParentCol: (row, col) => [row, col.parent ?? col],
}

/**
 * The values as the field's display type asks for them: as they are, as parts of a total, or compared with those of one
 * item. None at all for an unknown type.
 */
export function showAs(calculation: PivotCalculation, field: DataField, measure: Measure): Measure {
  const { displayType } = field
  if (isComparison(displayType)) return compareWithItem(calculation, field, displayType, measure)
  if (!isPivotShowAs(displayType)) return () => null
  if (displayType === 'normal') return measure
  const all: Nodes = [calculation.getRoot('row'), calculation.getRoot('col')]
  if (displayType === 'index') return createIndex(measure, all)
  const findBase = bases[displayType]
  return (row, col) => {
    const value = measure(row, col)
    if (typeof value === 'string') return value
    const base = measure(...findBase(row, col, all))
    if (base === null || typeof base === 'string') return base
    return base === 0 ? divisionError : (value ?? 0) / base
  }
}

export function isShownInPercent(displayType: string): boolean {
  return (
    Object.hasOwn(bases, displayType) || displayType === 'percent' || displayType === 'percentDiff'
  )
}

/** How many times as large a value is as the totals of its row and its column would lead one to expect */
function createIndex(measure: Measure, [allRows, allCols]: Nodes): Measure {
  return (row, col) => {
    const value = measure(row, col)
    if (typeof value === 'string') return value
    const ofRow = measure(row, allCols)
    const ofCol = measure(allRows, col)
    if (!ofRow || !ofCol) return divisionError
    const total = measure(allRows, allCols)
    for (const one of [total, ofRow, ofCol]) if (typeof one === 'string') return one
    return ((value ?? 0) * Number(total)) / (Number(ofRow) * Number(ofCol))
  }
}
