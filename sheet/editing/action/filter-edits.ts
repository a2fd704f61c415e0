/*
 * Builds the commands that create, change and switch off a sheet's own filter and its filter
 * views. Edits that can concern either kind first compare the given id with that of the sheet's
 * own filter: a match asks for rights to its range, and anything else is treated as a view. Edits
 * of views alone ask only that the sheet exists and that their input is usable. Creating a view
 * also makes it the active one.
 */
import type { FilterCondition } from '../../model/plugin/filter-records.ts'
import { Message } from '../../model/workbook/message.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { createId } from '../../shared/create-id.ts'
import {
  createCreateFilterCommand,
  createCreateFilterViewCommand,
  createEnableFilterCommand,
  createSetActiveFilterViewCommand,
  createSetFilterCommand,
  createUpdateFilterRangeCommand,
  createUpdateFilterViewNameCommand,
} from '../commands/filter-commands.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'

/** What is selected. For a single cell it is the data around it, for a part of one row also the data below. */
export async function findFilterRange(
  { dataBridge }: EditContext,
  id: string,
  range: SheetRange,
): Promise<SheetRange> {
  return dataBridge.getAutoFilterRange(id, range)
}

/**
 * A missing range is refused with the same message as a single cell.
 */
function demandTwoCells(range: SheetRange | null | undefined): void {
  demand(range && !range.isSingle(), Message.FILTER_AT_LEAST_TWO)
}

/**
 * Whether the filter is the sheet's own. That one hides rows for everybody, so it takes the right
 * to change them; views are free to all.
 */
async function demandFilterAccess(
  context: EditContext,
  id: string,
  filterId: string,
): Promise<boolean> {
  await context.demandSheet(id)
  const filter = await context.dataBridge.getActiveFilterData(id)
  // Also true where the sheet has no filter of its own, so an unknown id counts as a view.
  if (filter?.id !== filterId) return false
  // The whole range of the filter must be allowed, even if the edit concerns one column of it.
  await context.demandRanges(id, [SheetRange.fromArray([...filter.range])])
  return true
}

export async function buildFilter(
  context: EditContext,
  id: string,
  range: SheetRange,
): Promise<Records> {
  await context.demandSheet(id)
  // Checked before protection, so a selection that is too small raises no question about rights.
  demandTwoCells(range)
  await context.demandRanges(id, [range])
  return [createCreateFilterCommand(id, createId(), range)]
}

export async function buildFilterOff(
  context: EditContext,
  id: string,
  filterId: string,
): Promise<Records> {
  const isView = !(await demandFilterAccess(context, id, filterId))
  const disabling = createEnableFilterCommand(id, filterId, false, isView)
  if (!isView) return [disabling]
  const filter = await context.dataBridge.getActiveFilterData(id)
  // A view is left before it is disabled, but only if it is the active one. Switching off another
  // view keeps the active one as it is.
  const leaving = filter?.activeId === filterId ? [createSetActiveFilterViewCommand(id, null)] : []
  return [...leaving, disabling]
}

export async function buildFilterCondition(
  context: EditContext,
  id: string,
  filterId: string,
  col: number,
  condition: FilterCondition | null,
): Promise<Records> {
  const isView = !(await demandFilterAccess(context, id, filterId))
  // A null condition is passed on as it is, and still makes a command.
  return [createSetFilterCommand(id, filterId, isView, col, condition)]
}

export async function buildFilterView(
  context: EditContext,
  id: string,
  filterId: string,
  range: SheetRange,
  name: string,
): Promise<Records> {
  await context.demandSheet(id)
  demandTwoCells(range)
  const isPrivate = false
  return [
    createCreateFilterViewCommand(id, filterId, range, name, isPrivate),
    createSetActiveFilterViewCommand(id, filterId),
  ]
}

export async function buildPrivateFilterView(
  context: EditContext,
  id: string,
  range: RangeJson,
  name: string,
  conditions: readonly (FilterCondition | null)[],
): Promise<Records> {
  await context.demandSheet(id)
  // Made here and shared by all the commands below, which run as one step. The view has to be
  // created first, as the others refer to it by this id.
  const filterId = createId()
  const area = SheetRange.fromArray([...range])
  const { col } = area.getTopLeftCorner()
  const isPrivate = true
  const isView = true
  return [
    createCreateFilterViewCommand(id, filterId, area, name, isPrivate),
    createSetActiveFilterViewCommand(id, filterId),
    ...conditions.map((condition, at) =>
      createSetFilterCommand(id, filterId, isView, col + at, condition),
    ),
  ]
}

export async function buildFilterViewName(
  context: EditContext,
  id: string,
  filterId: string,
  name: string,
): Promise<Records> {
  await context.demandSheet(id)
  // An empty name is refused, without a message of its own.
  demand(name)
  return [createUpdateFilterViewNameCommand(id, filterId, name)]
}

export async function buildFilterViewRange(
  context: EditContext,
  id: string,
  filterId: string,
  range: SheetRange,
): Promise<Records> {
  await context.demandSheet(id)
  demandTwoCells(range)
  const isView = true
  return [createUpdateFilterRangeCommand(id, filterId, isView, range)]
}

export async function buildActiveFilterView(
  context: EditContext,
  id: string,
  filterId: string | null,
): Promise<Records> {
  await context.demandSheet(id)
  // With null, no view is active afterwards.
  return [createSetActiveFilterViewCommand(id, filterId)]
}
