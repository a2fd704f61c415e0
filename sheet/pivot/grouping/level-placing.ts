import { type DatetimeGrouping, datetimeFieldId } from '../cache/datetime-grouping.ts'
import { type AxisFieldJson, VALUES_FIELD_ID } from '../pivot-json.ts'
import { type FieldPlace, type PlaceAxis, placeAxes } from '../table/field-layout.ts'
import type { PivotTable } from '../table/pivot-table.ts'
import { type DatetimeGroupLevel, datetimeGroupLevels } from '../values/pivot-kinds.ts'

/**
 * Where the fields of the levels go: each to its own place, or all new ones to `default`. `raw` is for a
 * column that shows its own values again.
 */
export type LevelPositions = Partial<
  Readonly<Record<DatetimeGroupLevel | 'default' | 'raw', FieldPlace>>
>

type AxisLists = Record<PlaceAxis, readonly AxisFieldJson[]>

/**
 * Works out where the fields of the levels stand after a change of the levels. Meanwhile the column stands in
 * the lists under the name of the level that it carries, as if each level had a field of its own.
 */
export class LevelPlacing {
  readonly #baseId: string
  readonly #positions: LevelPositions
  #axes: AxisLists
  /** The one place for all new levels. It moves when a field before it goes. */
  #default: FieldPlace | null

  constructor(table: PivotTable, baseId: string, positions: LevelPositions) {
    this.#baseId = baseId
    this.#positions = positions
    this.#axes = {
      row: table.getAxisFields('row'),
      col: table.getAxisFields('col'),
      page: table.getAxisFields('page'),
    }
    const { default: wanted = null } = positions
    // A position below 0 is the end. All levels go to the same place, though the end moves with each of them.
    this.#default =
      wanted?.axis && wanted.position < 0
        ? { axis: wanted.axis, position: this.#findEnd(wanted.axis) }
        : wanted
  }

  place(old: DatetimeGrouping | null, now: DatetimeGrouping | null): AxisLists {
    const [oldLevels, newLevels] = [listLevels(old), listLevels(now)]
    const [oldFinest] = oldLevels
    const [newFinest] = newLevels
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
      this.#placeEach(newLevels)
    }
    if (newFinest) this.#rename(this.#idOf(newFinest), this.#baseId)
    else if (this.#positions.raw) {
      this.#remove(this.#baseId)
      this.#insert(this.#baseId, this.#positions.raw)
    }
    return this.#axes
  }

  /** Puts each level where it is wanted, and takes off the axes those that have no place. */
  #placeEach(levels: readonly DatetimeGroupLevel[]): void {
    for (const level of levels) this.#remove(this.#idOf(level))
    const places = levels.flatMap(level => {
      const place = this.#positions[level]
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
