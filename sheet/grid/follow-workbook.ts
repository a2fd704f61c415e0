/*
 * Ties a grid to the events of its workbook's data bridge. A command first moves the selection and
 * runs the line hooks through `followCommand`, then asks for a delayed render; the flush events
 * each refresh one part of the grid. `GridInstance.observe` calls the returned function before it
 * follows another workbook, and `destroy` calls it too.
 */
import type { LocalDataBridge } from '../bridge/local-data-bridge.ts'
import type { CommandRecord } from '../editing/commands/command-map.ts'
import type { BridgeEvent } from '../model/workbook/bridge-notifier.ts'
import { followCommand, type SelectingGrid } from './follow-command.ts'
import type { RenderRequest } from './render-schedule.ts'
import type { SheetView } from './view/sheet-view.ts'

/** A grid that shows a workbook. */
interface ShowingGrid extends SelectingGrid {
  readonly view: SheetView
  render(request?: RenderRequest): void
  updateSheet(): void
  getPlugin(name: 'orliSearch'): { update(): void } | undefined
}

/** Has the grid show what changes in the workbook, until the result is called. */
export function followWorkbook(grid: ShowingGrid, { events }: LocalDataBridge): () => void {
  const follow = (record: CommandRecord, isLocal: boolean) => {
    followCommand(grid, record, isLocal)
    grid.render('delay')
  }
  const flushes: Readonly<Record<BridgeEvent, () => void>> = {
    'flush:viewport': () => {
      grid.view.viewport.setRecalcRow()
      grid.view.viewport.setRecalcCol()
      // Comes after the rows and columns are recalculated, as the selection may reach beyond the
      // lines that are left.
      grid.selections.multiSelections.clampSelections()
    },
    'flush:current': () => grid.updateSheet(),
    'flush:formulas': () => grid.render('delay'),
    'flush:search': () => grid.getPlugin('orliSearch')?.update(),
  }
  const names = Object.keys(flushes) as BridgeEvent[]
  events.on('afterCommand', follow)
  for (const name of names) events.on(name, flushes[name])
  // `off` needs the same function objects that `on` was given, so `follow` and `flushes` are kept
  // for both.
  return () => {
    events.off('afterCommand', follow)
    for (const name of names) events.off(name, flushes[name])
  }
}
