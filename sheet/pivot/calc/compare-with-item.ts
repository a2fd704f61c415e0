import { pivotValueKey } from '../pivot-json.ts'
import type { DataField } from '../table/field-layout.ts'
import type { AxisNode } from './axis-tree.ts'
import type { Measure, PivotCalculation } from './pivot-calculation.ts'

/**
 * How a value stands to that of one item of a field. Only files ask for this: `convertTable` drops it before a table of
 * theirs can be changed.
 */
const comparisons = {
  percent: (value: number, base: number) => value / base,
  percentDiff: (value: number, base: number) => (value - base) / base,
  difference: (value: number, base: number) => value - base,
} as const
type Comparison = keyof typeof comparisons

export function isComparison(displayType: string): displayType is Comparison {
  return Object.hasOwn(comparisons, displayType)
}

/** Totals over all items of the field have nothing to be compared with. */
export function compareWithItem(
  { table }: PivotCalculation,
  { baseField, baseItem }: DataField,
  comparison: Comparison,
  measure: Measure,
): Measure {
  const levelOn = (axis: 'row' | 'col') =>
    table.getAxisPivotFields(axis).findIndex(({ id }) => id === baseField)
  const [rowLevel, colLevel] = [levelOn('row'), levelOn('col')]
  const isPlaced = rowLevel >= 0 || colLevel >= 0
  if (!baseField || !baseItem || typeof baseItem === 'number' || !isPlaced) return () => null
  const key = pivotValueKey(baseItem)
  const { items } = table.cache.getBaseField(baseField).sharedItems
  const item = items.findIndex(one => pivotValueKey(one) === key)
  return (row, col) => {
    const value = measure(row, col)
    if (typeof value !== 'number') return value
    const baseRow = rowLevel < 0 ? row : withItem(row, rowLevel, item)
    const baseCol = colLevel < 0 ? col : withItem(col, colLevel, item)
    const base = baseRow && baseCol && measure(baseRow, baseCol)
    return typeof base === 'number' && (base !== 0 || comparison === 'difference')
      ? comparisons[comparison](value, base)
      : null
  }
}

/**
 * The node whose items are the same, but for the given one at the level. Undefined where no record has such items, or
 * the node is a total over that level.
 */
function withItem(node: AxisNode, level: number, item: number): AxisNode | undefined {
  const items: number[] = []
  let root = node
  for (; root.parent; root = root.parent) items.unshift(root.item)
  if (items.length <= level) return undefined
  items[level] = item
  return items.reduce<AxisNode | undefined>((found, one) => found?.children?.get(one), root)
}
