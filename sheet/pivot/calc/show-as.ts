import type { DataField } from '../table/field-layout.ts'
import { isPivotShowAs } from '../values/pivot-kinds.ts'
import type { AxisNode } from './axis-tree.ts'
import type { PivotCalculation } from './pivot-calculation.ts'

interface ShownValue {
  readonly value: number | string | null
  readonly numFmt: string | null
}

const divisionError = '#DIV/0!'

/** The value of a data field under both nodes, or which part it is of what its display type compares it to. */
export function showAs(
  calculation: PivotCalculation,
  field: DataField,
  row: AxisNode,
  col: AxisNode,
): ShownValue {
  const { displayType } = field
  if (!isPivotShowAs(displayType)) return { value: null, numFmt: null }
  const value = calculation.measure(row, col, field)
  if (typeof value === 'string') return { value, numFmt: null }
  if (displayType === 'normal') {
    return { value: calculation.hasRecords(row, col) ? value : null, numFmt: null }
  }

  const [allRows, allCols] = [calculation.getRoot('row'), calculation.getRoot('col')]
  if (displayType === 'index') {
    const total = calculation.measure(allRows, allCols, field)
    const ofRow = calculation.measure(row, allCols, field)
    const ofCol = calculation.measure(allRows, col, field)
    return { value: toIndex(value, total, ofRow, ofCol), numFmt: null }
  }
  const bases = {
    percentOfTotal: [allRows, allCols],
    percentOfRow: [row, allCols],
    percentOfCol: [allRows, col],
    percentOfParentRow: [row.parent ?? row, col],
    percentOfParentCol: [row, col.parent ?? col],
  } as const
  const [baseRow, baseCol] = bases[displayType]
  if (!calculation.hasRecords(baseRow, baseCol)) return { value: null, numFmt: null }
  const base = calculation.measure(baseRow, baseCol, field)
  return { value: divide(value, base), numFmt: '0.00%' }
}

function divide(value: number, base: number | string): number | string {
  if (typeof base === 'string') return base
  return base === 0 ? divisionError : value / base
}

/** How much more it is than the totals of its row and its column let expect */
function toIndex(
  value: number,
  total: number | string,
  ofRow: number | string,
  ofCol: number | string,
): number | string {
  if (ofRow === 0 || ofCol === 0) return divisionError
  for (const one of [total, ofRow, ofCol]) if (typeof one === 'string') return one
  return (value * Number(total)) / (Number(ofRow) * Number(ofCol))
}
