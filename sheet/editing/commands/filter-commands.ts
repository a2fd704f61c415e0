/*
 * Builds the records that describe changes to a sheet's filter and its filter views. The functions
 * gather their arguments and change no sheet themselves. Where one function serves both the filter
 * and a view, `isView` picks the command's name and decides which fields go along. A `RangeInput`
 * passes through `toRangeArray` first, so the records hold ranges as arrays.
 */
import type { HiddenInfo } from '../../model/plugin/editing-plugins.ts'
import type { FilterCondition, FilterConditions } from '../../model/plugin/filter-records.ts'
import { type CommandRecord, type RangeInput, toRangeArray } from './command-record.ts'

export function createCreateFilterCommand(
  id: string,
  filterId: string,
  range: RangeInput,
): CommandRecord {
  return { cmd: 'create_filter', id, filterId, range: toRangeArray(range) }
}

export function createEnableFilterCommand(
  id: string,
  filterId: string,
  enable: boolean,
  isView?: boolean,
  hiddenInfo?: HiddenInfo,
): CommandRecord {
  const verb = enable ? 'enable' : 'disable'
  // A view's record leaves `hiddenInfo` out, even when the caller has given one. With `enable`
  // false the name becomes `disable_filter_view`.
  if (isView) return { cmd: `${verb}_filter_view`, id, filterId }
  return { cmd: `${verb}_filter`, id, filterId, hiddenInfo }
}

/** `col` is counted from the sheet's first column, not from the filter's. */
export function createSetFilterCommand(
  id: string,
  filterId: string,
  isView: boolean,
  col: number,
  condition: FilterCondition | null,
  hiddenInfo?: HiddenInfo,
): CommandRecord {
  // Here too `hiddenInfo` is dropped for a view. A null `condition` is handed on as null in both
  // cases.
  if (isView) return { cmd: 'set_filter_view_condition', id, filterId, col, condition }
  return { cmd: 'set_filter', id, filterId, col, condition, hiddenInfo }
}

export function createUpdateFilterRangeCommand(
  id: string,
  filterId: string,
  isView: boolean,
  range: RangeInput | null | undefined,
  conditions?: FilterConditions,
): CommandRecord {
  const cmd = isView ? 'update_filter_view_range' : 'update_filter_range'
  // A missing range, null or undefined, becomes an explicit null and does not reach
  // `toRangeArray`.
  return { cmd, id, filterId, range: range ? toRangeArray(range) : null, conditions }
}

export function createCreateFilterViewCommand(
  id: string,
  filterId: string,
  range: RangeInput,
  name: string,
  isPrivate: boolean,
): CommandRecord {
  return { cmd: 'create_filter_view', id, filterId, range: toRangeArray(range), name, isPrivate }
}

export function createUpdateFilterViewNameCommand(
  id: string,
  filterId: string,
  name: string,
): CommandRecord {
  return { cmd: 'update_filter_view_name', id, filterId, name }
}

export function createExpandFilterRangeCommand(
  id: string,
  row: number,
  col: number,
): CommandRecord {
  // A single cell, written as a range whose two corners are the same: row 4 and column 2 give [4,
  // 2, 4, 2].
  return { cmd: 'expand_filter_range', id, range: [row, col, row, col] }
}

export function createSetActiveFilterViewCommand(
  id: string,
  filterId: string | null,
): CommandRecord {
  return { cmd: 'set_active_filter_view', id, filterId }
}
