import { Message } from '../../model/workbook/message.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { rangesToLabels } from '../../syntax/range-address.ts'
import { createSortCommand } from '../commands/cell-commands.ts'
import type { SortKey, SortSettings } from '../plugins/sort-plugin.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'
import { demand, refuse } from './refusal.ts'

export async function buildSorted(
  context: EditContext,
  id: string,
  range: SheetRange,
  keys: readonly SortKey[],
  settings: SortSettings = {},
): Promise<Records> {
  await context.demandSheet(id)
  await context.demandRanges(id, [range])
  const [, left, , right] = range.toArray()
  const merges = await context.dataBridge.getMergedOverlap(id, [range])
  const tall = merges.filter(merged => merged.getHeight() > 1)
  const overhanging = merges.filter(merged => {
    const [, from, , to] = merged.toArray()
    return merged.getHeight() === 1 && (from < left || to > right)
  })
  if (tall.length > 0 || overhanging.length > 0) {
    const labels = [rangesToLabels(tall), rangesToLabels(overhanging)]
    await context.uiBridge.onAlert(Message.SORT_MERGED, labels)
    // Without a reason, as the person has just been told.
    refuse()
  }
  const sorted = await context.dataBridge.getRowOrder(id, range, keys, settings)
  demand(sorted)
  await context.demandNoPivot(id, [range])
  return sorted.rowOrder.length > 0 ? [createSortCommand(id, sorted.rowOrder, sorted.range)] : []
}
