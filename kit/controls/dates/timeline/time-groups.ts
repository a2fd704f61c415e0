import { startOfMonth } from 'date-fns'
import { isDefined } from '#common/is-defined.ts'

export type PointValue = string | number

export interface TimePoint {
  readonly value: PointValue
  /** ms since 1970, or a date */
  readonly date: number | Date
  /** "top" stands above all groups; without one, the point belongs to its month. */
  readonly group?: string | number | null
  /** Of points at the top: the slot "NAME-text" shows their text. */
  readonly slot?: string
}

export interface TimeGroup {
  readonly id: string
  readonly points: readonly TimePoint[]
}

export const topGroup = 'top'

export function groupIdOf({ group, date }: TimePoint): string {
  if (isDefined(group) && group !== '') return String(group)
  return String(startOfMonth(date).getTime())
}

/** All but the points at the top, by time; a group stands where its first point does. */
export function groupPoints(
  points: readonly TimePoint[],
  order: 'ASC' | 'DESC',
): readonly TimeGroup[] {
  const sign = order === 'ASC' ? 1 : -1
  const sorted = points
    .filter(point => point.group !== topGroup)
    .sort((a, b) => sign * (Number(a.date) - Number(b.date)))
  // A record, not a Map: it lists keys that are small whole numbers first, by size. So groups that the
  // owner has numbered stand in that order. Months are times in ms, too large for this.
  const groups: Record<string, TimePoint[]> = Object.create(null)
  for (const point of sorted) {
    const id = groupIdOf(point)
    groups[id] ??= []
    groups[id].push(point)
  }
  return Object.entries(groups).map(([id, members]) => ({ id, points: members }))
}
