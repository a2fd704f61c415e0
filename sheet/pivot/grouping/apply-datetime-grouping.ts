/*
 * Changes the calendar levels that group a date column and returns its state before and after. The
 * old grouping, items and positions are read before the cache changes, the new ones at the very
 * end. In between, the new axes are worked out from the table as it still stands, its fields then
 * follow the cache, and only after that are axes and items set. The returned positions and items
 * fit the options, so they can be passed back.
 */
import type { DatetimeGrouping } from '../cache/datetime-grouping.ts'
import type { FieldPlace } from '../table/field-layout.ts'
import type { PivotTable } from '../table/pivot-table.ts'
import {
  type DatetimeGroupLevel,
  datetimeGroupLevels,
  PivotFieldType,
} from '../values/pivot-kinds.ts'
import { type GroupItems, restoreItems } from './grouped-items.ts'
import { LevelPlacing, type LevelPositions } from './level-placing.ts'

/** The items of each level; `raw` has those of a column that shows its own values. */
export type LevelItems = Partial<Readonly<Record<DatetimeGroupLevel | 'raw', GroupItems>>>

export interface DatetimeGroupChange {
  readonly tableId: string
  /** the column with the dates */
  readonly fieldId: string
  readonly oldGrouping: DatetimeGrouping | null
  readonly newGrouping: DatetimeGrouping | null
  readonly oldPositions: LevelPositions
  readonly newPositions: LevelPositions
  readonly oldItems: LevelItems
  readonly newItems: LevelItems
}

interface DatetimeGroupingOptions {
  /**
   * Without it, or with null, no level of the new grouping ends up on an axis; after a removal the
   * column stays where its finest level stood.
   */
  readonly positions?: LevelPositions | null
  /** Afterwards all items of all levels are folded. */
  readonly autoFold?: boolean
  readonly items?: LevelItems | null
}

/** Null for `changes` removes the groups. Null as the answer is a refusal. */
export function applyDatetimePivotGrouping(
  table: PivotTable,
  fieldId: string,
  changes: Partial<DatetimeGrouping> | null,
  { positions, autoFold = false, items }: DatetimeGroupingOptions = {},
): DatetimeGroupChange | null {
  const { cache } = table
  // A level's field may be named too; from here on only the id of its base column counts.
  const base = cache.getField(fieldId) && cache.getBaseField(fieldId)
  if (!base || base.getType() !== PivotFieldType.datetime) return null
  if (base.group && base.group.type !== 'datetime') return null

  const oldGrouping = cache.getDatetimeFullGrouping(base.id)
  const oldItems = collectDatetimeGroupLevels(table, base.id)
  const oldPositions = listLevelPositions(table, base.id)
  const displayName = table.getPivotFieldById(base.id)?.getName(false) ?? null
  const isDone = changes
    ? cache.setDatetimeGrouping(base.id, changes, displayName)
    : cache.removeGrouping(base.id)
  if (!isDone) return null

  const newGrouping = cache.getDatetimeFullGrouping(base.id)
  // Before the table follows the cache, which takes the fields of levels that are gone off its axes.
  const axes = new LevelPlacing(table, base.id, positions ?? {}).place(oldGrouping, newGrouping)
  table.updatePivotFieldsByCache()
  const chain = cache.getGroupFields(base.id).map(({ id }) => table.getPivotFieldById(id)!)
  if (autoFold) for (const field of chain) field.foldItems()
  // With the groups gone the column is sorted, though given items below still bring their own
  // order.
  if (!changes) table.getPivotFieldById(base.id)?.sortItems()
  table.setAxes(axes)
  for (const field of chain) {
    // A field without an entry here keeps the looks and order that it has by now.
    restoreItems(field, items?.[field.cacheField?.getDatetimeGroupLevel() ?? 'raw'])
  }
  return {
    tableId: table.id,
    fieldId: base.id,
    oldGrouping,
    newGrouping,
    oldPositions,
    oldItems,
    newPositions: listLevelPositions(table, base.id),
    newItems: collectDatetimeGroupLevels(table, base.id),
  }
}

function collectDatetimeGroupLevels(table: PivotTable, baseFieldId: string): LevelItems {
  return Object.fromEntries(
    table.cache
      .getGroupFields(baseFieldId)
      .map(field => [
        field.getDatetimeGroupLevel() ?? 'raw',
        table.getPivotFieldById(field.id)?.items ?? null,
      ]),
  )
}

function listLevelPositions(table: PivotTable, baseId: string): LevelPositions {
  const chain = table.cache.getGroupFields(baseId)
  const nowhere: FieldPlace = { axis: null, position: -1 }
  // Levels without a field get a place with no axis, which `LevelPlacing` takes as off the axes.
  const levels = datetimeGroupLevels.map(level => {
    const field = chain.find(one => one.getDatetimeGroupLevel() === level)
    return [level, field ? table.getFieldAxisInfo(field.id) : nowhere] as const
  })
  // A grouped column carries its finest level and is listed under that, so `raw` is there only
  // while it has no group.
  const raw = chain[0]?.group ? [] : [['raw', table.getFieldAxisInfo(baseId)] as const]
  return Object.fromEntries([...levels, ...raw])
}
