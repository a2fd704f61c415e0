import { buildDatetimeGroupItems } from '../grouping/datetime-groups.ts'
import type { BuiltGroups } from '../grouping/match-groups.ts'
import type { RangeGrouping } from '../pivot-json.ts'
import { type DatetimeGroupLevel, datetimeGroupLevels } from '../values/pivot-kinds.ts'
import type { PivotLocale } from '../values/pivot-locale.ts'
import type { PivotCacheField } from './pivot-cache-field.ts'

/** How dates are grouped: which levels there are, and the bounds that hold for all of them. */
export type DatetimeGrouping = Readonly<Record<DatetimeGroupLevel, boolean>> & {
  readonly autoStart: boolean
  readonly autoEnd: boolean
  /** Days, as cells store dates. They count only where the bound isn't found in the data (`autoStart`, `autoEnd`). */
  readonly start: number
  readonly end: number
  /**
   * Days in each group, where a file groups by so many of them instead of by levels. `setDatetimeGrouping` only makes
   * levels, and drops it.
   */
  readonly interval: number | null
}

const noLevels = Object.fromEntries(datetimeGroupLevels.map(level => [level, false])) as Record<
  DatetimeGroupLevel,
  boolean
>
export const defaultDatetimeGrouping: DatetimeGrouping = {
  autoStart: true,
  autoEnd: true,
  start: 0,
  end: 0,
  interval: null,
  ...noLevels,
}

/** The id of the field that groups a column by a level. The finest level has none, as the column carries it. */
export function datetimeFieldId(baseId: string, level: DatetimeGroupLevel): string {
  return `${baseId}-group-${level}`
}

/** Of a column with the fields that group it, in the order of their chain. Null where it isn't grouped by dates. */
export function readDatetimeGrouping(chain: readonly PivotCacheField[]): DatetimeGrouping | null {
  const group = chain[0]?.group
  if (group?.type !== 'datetime') return null
  const { interval, ...bounds } = group.grouping ?? {}
  const levels = new Set(chain.map(readInterval))
  return {
    ...defaultDatetimeGrouping,
    ...bounds,
    interval: typeof interval === 'number' ? interval : null,
    ...Object.fromEntries(datetimeGroupLevels.map(level => [level, levels.has(level)])),
  }
}

function readInterval({ group }: PivotCacheField): RangeGrouping['interval'] {
  return group?.type === 'datetime' ? group.grouping?.interval : null
}

/** The groups that a column has by one level */
interface LevelGroups extends BuiltGroups {
  readonly level: DatetimeGroupLevel
  readonly grouping: RangeGrouping
}

/** For each level that is wanted, the finest first. Null without any, or where one can't be made. */
export function buildLevels(
  column: PivotCacheField,
  wanted: DatetimeGrouping,
  locale: PivotLocale,
): readonly LevelGroups[] | null {
  const { autoStart, autoEnd, start, end } = wanted
  const built: LevelGroups[] = []
  for (const level of datetimeGroupLevels) {
    if (!wanted[level]) continue
    const grouping = { autoStart, autoEnd, start, end, interval: level }
    const groups = buildDatetimeGroupItems(column, grouping, locale)
    if (!groups) return null
    built.push({ level, grouping, ...groups })
  }
  return built.length > 0 ? built : null
}
