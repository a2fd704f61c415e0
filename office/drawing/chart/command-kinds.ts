import { isRecord } from '#office/model/values/records.ts'
import type { CommandRecord } from './command-record.ts'
import type { AxisConfig } from './config/axis.ts'
import type { ChartConfigItem } from './config/config-item.ts'
import type { SeriesConfig } from './config/series.ts'
import type { TitleConfig } from './config/title.ts'
import type { ChartModel } from './model.ts'

/** Without a name, the command that it undoes. */
export type UndoRecord = Partial<CommandRecord>

export interface ChartCommand {
  apply(model: ChartModel, ...args: unknown[]): void
  /** Read before the command is applied: what brings the stored values back, in this order. */
  invert(model: ChartModel, ...args: unknown[]): UndoRecord | UndoRecord[]
}

export function nameRecords(name: string, records: UndoRecord | UndoRecord[]): UndoRecord[] {
  return [records].flat().map(record => ({ ...record, name }))
}

type ItemOf<Target> = (target: Target) => ChartConfigItem
type Visit<Target> = (
  model: ChartModel,
  key: unknown,
  visit: (target: Target, key: string | number) => void,
) => void

/**
 * The key of a value, then those of its covers: what files may have stored beside it and what is drawn instead, as
 * a gradient instead of a colour. Whoever sets the value wants to see it, so its covers are removed. The command
 * that undoes this has them as its last argument.
 */
type Keys = readonly [key: string, ...covers: readonly string[]]

function store(
  item: ChartConfigItem,
  [key, ...covers]: Keys,
  value: unknown,
  oldCovers: unknown,
): void {
  item.setValue(key, value)
  for (const cover of covers) item.setConfig(cover, isRecord(oldCovers) ? oldCovers[cover] : null)
}

function readStored(item: ChartConfigItem, [key, ...covers]: Keys): unknown[] {
  const old = covers
    .map(cover => [cover, item.getConfig(cover, null, true)])
    .filter(([, value]) => value !== null)
  return [item.getValue(key, true), ...(old.length > 0 ? [Object.fromEntries(old)] : [])]
}

/** Sets one value of the one item of its kind. */
export function set(itemOf: ItemOf<ChartModel>, ...keys: Keys): ChartCommand {
  return {
    apply: (model, value, old) => store(itemOf(model), keys, value, old),
    invert: model => ({ args: readStored(itemOf(model), keys) }),
  }
}

/** Sets one value of the target that is named first, or of every target where none is. */
function setOfTarget<Target>(visit: Visit<Target>, itemOf: ItemOf<Target>, keys: Keys) {
  const command: ChartCommand = {
    apply: (model, target, value, old) =>
      visit(model, target, each => store(itemOf(each), keys, value, old)),
    invert(model, target) {
      const undo: UndoRecord[] = []
      visit(model, target, (each, name) => {
        undo.push({ args: [name, ...readStored(itemOf(each), keys)] })
      })
      return undo
    },
  }
  return command
}

export const setOfTitle = (itemOf: ItemOf<TitleConfig>, ...keys: Keys) =>
  setOfTarget<TitleConfig>((model, title, visit) => model.handleTitle(title, visit), itemOf, keys)
export const setOfSeries = (itemOf: ItemOf<SeriesConfig>, ...keys: Keys) =>
  setOfTarget<SeriesConfig>((model, at, visit) => model.handleSeries(at, visit), itemOf, keys)
export const setOfAxis = (itemOf: ItemOf<AxisConfig>, ...keys: Keys) =>
  setOfTarget<AxisConfig>((model, axis, visit) => model.handleAxis(axis, visit), itemOf, keys)

/** The command `name` in other words. What undoes it is that command with the stored values. */
export function rephrase(
  name: string,
  command: ChartCommand,
  toArgs: (...args: unknown[]) => unknown[],
): ChartCommand {
  return {
    apply: (model, ...args) => command.apply(model, ...toArgs(...args)),
    invert: (model, ...args) => nameRecords(name, command.invert(model, ...args)),
  }
}
