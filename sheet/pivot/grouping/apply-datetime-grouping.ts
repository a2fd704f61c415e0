import { type DatetimeGrouping, datetimeFieldId } from '../cache/pivot-cache.ts'
import { type AxisFieldJson, VALUES_FIELD_ID } from '../pivot-json.ts'
import { type FieldPlace, type PlaceAxis, placeAxes } from '../table/field-layout.ts'
import type { PivotTable } from '../table/pivot-table.ts'
import {
  type DatetimeGroupLevel,
  datetimeGroupLevels,
  PivotFieldType,
} from '../values/pivot-kinds.ts'
import { type GroupItems, restoreItems } from './grouped-items.ts'

/**
 * Where the fields of the levels go: each to its own place, or all new ones to `default`. `raw` is for a
 * column that shows its own values again.
 */
export type LevelPositions = Partial<
  Readonly<Record<DatetimeGroupLevel | 'default' | 'raw', FieldPlace>>
>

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
  readonly oldItems: LevelItems | null
  readonly newItems: LevelItems | null
}

interface DatetimeGroupingOptions {
  readonly positions?: LevelPositions | null
  /** Afterwards all items of all levels are folded. */
  readonly autoFold?: boolean
  readonly items?: LevelItems | null
}

type AxisLists = Record<PlaceAxis, readonly AxisFieldJson[]>

/** Null for `changes` removes the groups. Null as the answer is a refusal. */
export function applyDatetimePivotGrouping(
  table: PivotTable,
  fieldId: string,
  changes: Partial<DatetimeGrouping> | null,
  { positions, autoFold = false, items }: DatetimeGroupingOptions = {},
): DatetimeGroupChange | null {
  const { cache } = table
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
  const axes = new LevelPlacing(table, base.id).place(oldGrouping, newGrouping, positions ?? {})
  table.updatePivotFieldsByCache()
  const chain = cache.getGroupFields(base.id).map(({ id }) => table.getPivotFieldById(id)!)
  if (autoFold) for (const field of chain) field.foldItems()
  if (!changes) table.getPivotFieldById(base.id)?.sortItems()
  table.setAxes(axes)
  for (const field of chain) {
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

function collectDatetimeGroupLevels(table: PivotTable, baseFieldId: string): LevelItems | null {
  const chain = table.cache.getGroupFields(baseFieldId)
  if (chain.length === 0) return null
  return Object.fromEntries(
    chain.map(field => [
      field.getDatetimeGroupLevel() ?? 'raw',
      table.getPivotFieldById(field.id)?.items ?? null,
    ]),
  )
}

function listLevelPositions(table: PivotTable, baseId: string): LevelPositions {
  const chain = table.cache.getGroupFields(baseId)
  const nowhere: FieldPlace = { axis: null, position: -1 }
  const levels = datetimeGroupLevels.map(level => {
    const field = chain.find(one => one.getDatetimeGroupLevel() === level)
    return [level, field ? table.getFieldAxisInfo(field.id) : nowhere] as const
  })
  const raw = chain[0]?.group ? [] : [['raw', table.getFieldAxisInfo(baseId)] as const]
  return Object.fromEntries([...levels, ...raw])
}

/**
 * Works out where the fields of the levels stand after a change of the levels. Meanwhile the column stands in
 * the lists under the name of the level that it carries, as if each level had a field of its own.
 */
class LevelPlacing {
  readonly #baseId: string
  #axes: AxisLists
  #default: FieldPlace | null = null

  constructor(table: PivotTable, baseId: string) {
    this.#baseId = baseId
    this.#axes = {
      row: table.getAxisFields('row'),
      col: table.getAxisFields('col'),
      page: table.getAxisFields('page'),
    }
  }

  place(
    old: DatetimeGrouping | null,
    now: DatetimeGrouping | null,
    positions: LevelPositions,
  ): AxisLists {
    const [oldLevels, newLevels] = [listLevels(old), listLevels(now)]
    const [oldFinest] = oldLevels
    const [newFinest] = newLevels
    const { default: wanted = null } = positions
    // A position below 0 is the end. All levels go to the same place, though the end moves with each of them.
    this.#default =
      wanted?.axis && wanted.position < 0
        ? { axis: wanted.axis, position: this.#findEnd(wanted.axis) }
        : wanted
    // Until the end, the column goes by the name of the finest level, which it carries.
    if (newFinest && oldFinest) this.#rename(this.#baseId, this.#idOf(oldFinest))
    else if (newFinest) this.#remove(this.#baseId)

    for (const level of oldLevels) {
      // Without levels, the column goes on where the finest was.
      const isGone = newFinest ? !newLevels.includes(level) : level !== oldFinest
      if (isGone) this.#remove(this.#idOf(level))
    }
    if (this.#default?.axis) {
      // Each at the same place: it pushes the finer ones on, so that the coarsest comes first.
      for (const level of newLevels) {
        if (!oldLevels.includes(level)) this.#insert(this.#idOf(level), this.#default)
      }
    } else {
      this.#placeEach(newLevels, positions)
    }
    if (newFinest) this.#rename(this.#idOf(newFinest), this.#baseId)
    else if (positions.raw) {
      this.#remove(this.#baseId)
      this.#insert(this.#baseId, positions.raw)
    }
    return this.#axes
  }

  /** Puts each level where it is wanted, and takes off the axes those that have no place. */
  #placeEach(levels: readonly DatetimeGroupLevel[], positions: LevelPositions): void {
    for (const level of levels) this.#remove(this.#idOf(level))
    const places = levels.flatMap(level => {
      const place = positions[level]
      return place?.axis ? { id: this.#idOf(level), place } : []
    })
    // From the first place on, so that none is pushed away.
    places.sort((a, b) => a.place.position - b.place.position)
    for (const { id, place } of places) this.#insert(id, place)
  }

  #idOf(level: DatetimeGroupLevel): string {
    return datetimeFieldId(this.#baseId, level)
  }

  /** The values field stays last. */
  #findEnd(axis: PlaceAxis): number {
    const list = this.#axes[axis]
    return list.length - (list.at(-1)?.fieldId === VALUES_FIELD_ID ? 1 : 0)
  }

  #insert(fieldId: string, { axis, position }: FieldPlace): void {
    if (!axis) return
    const list = this.#axes[axis]
    const end = this.#findEnd(axis)
    const at = position < 0 ? end : Math.min(position, end)
    const entry = axis === 'page' ? { fieldId, selected: null, allowMultiple: true } : { fieldId }
    this.#axes = { ...this.#axes, [axis]: list.toSpliced(at, 0, entry) }
  }

  #remove(fieldId: string): void {
    for (const axis of placeAxes) {
      const at = this.#axes[axis].findIndex(entry => entry.fieldId === fieldId)
      if (at < 0) continue
      this.#axes = { ...this.#axes, [axis]: this.#axes[axis].toSpliced(at, 1) }
      const place = this.#default
      if (place?.axis === axis && at < place.position) {
        this.#default = { axis, position: place.position - 1 }
      }
    }
  }

  #rename(from: string, to: string): void {
    for (const axis of placeAxes) {
      const renamed = this.#axes[axis].map(entry =>
        entry.fieldId === from ? { ...entry, fieldId: to } : entry,
      )
      this.#axes = { ...this.#axes, [axis]: renamed }
    }
  }
}

/** Finest first */
function listLevels(grouping: DatetimeGrouping | null): DatetimeGroupLevel[] {
  return datetimeGroupLevels.filter(level => grouping?.[level])
}
