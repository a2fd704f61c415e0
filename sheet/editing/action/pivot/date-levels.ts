import type { CivilDate } from '#common/number-format/civil-date.ts'
import { fieldTypeOfFlags } from '../../../pivot/cache/shared-items.ts'
import { toDate } from '../../../pivot/grouping/datetime-groups.ts'
import type { CacheFieldJson } from '../../../pivot/pivot-json.ts'
import {
  type DatetimeGroupLevel,
  datetimeGroupLevels,
  PivotFieldType,
} from '../../../pivot/values/pivot-kinds.ts'

/** Three are enough for a start: people can add others. */
const maxLevelCount = 3

type ReadPart = (date: CivilDate) => number

const readYear: ReadPart = date => date.getUTCFullYear()

/** Coarsest first. Quarters are only worth a level where there are several years of them. */
const levelParts: readonly (readonly [DatetimeGroupLevel, ReadPart])[] = [
  ['years', readYear],
  ['quarters', readYear],
  ['months', date => date.getUTCMonth()],
  ['days', date => date.getUTCDate()],
  ['hours', date => date.getUTCHours()],
  ['minutes', date => date.getUTCMinutes()],
  ['seconds', date => date.getUTCSeconds()],
]

/**
 * The levels by which a column of dates is grouped when it first comes to the rows or columns: from the coarsest
 * level in which its dates differ to the last one before they are the same again. All days of one year, for
 * example, give months and days. Empty for a column that holds anything but dates.
 */
export function findDateLevels(
  { fromData = true, group, sharedItems = {} }: CacheFieldJson,
  room: number,
): DatetimeGroupLevel[] {
  const isPlainDate =
    fromData && !group && fieldTypeOfFlags(sharedItems) === PivotFieldType.datetime
  if (!isPlainDate) return []
  const dates = (sharedItems.items ?? []).flatMap(({ type, value }) =>
    type === 'missing' ? [] : toDate(Number(value)),
  )
  const [first] = dates
  if (!first) return []
  const differs = levelParts.map(([, read]) => dates.some(date => read(date) !== read(first)))
  const from = differs.indexOf(true)
  if (from < 0) return []
  const end = differs.indexOf(false, from)
  const count = Math.min((end < 0 ? differs.length : end) - from, maxLevelCount, room)
  return levelParts.slice(from, from + count).map(([level]) => level)
}

/** Says of each level whether there are groups by it. */
export function toDatetimeGrouping(
  levels: readonly DatetimeGroupLevel[],
): Record<DatetimeGroupLevel, boolean> {
  const entries = datetimeGroupLevels.map(level => [level, levels.includes(level)])
  return Object.fromEntries(entries) as Record<DatetimeGroupLevel, boolean>
}
