import { Deferred } from '#common/waiting/deferred.ts'
import { createSheet } from './create-sheet.ts'
import { recalcUnknownLinks } from './cross-references.ts'
import type { LateChange } from './first-sheet.ts'
import { initWorkbookData } from './init-workbook-data.ts'
import { loadingState, loadSheets } from './load-sheets.ts'
import type { WorkbookSnapshot } from './snapshot.ts'
import type { Workbook } from './workbook.ts'

export interface LoadingOptions {
  /** The sheet to show first; else it is the first visible one. */
  readonly activeId?: string
  /** Called as soon as that sheet can be shown. The rest is loaded when this is done. */
  readonly onActiveInit?: () => unknown
  /** Whether formulas that nobody looks at are computed at the end. */
  readonly runCalculator?: boolean
  /** The snapshot has no other sheet than the one to show first. */
  readonly isTop?: boolean
}

export interface LoadingHandle {
  /** Every sheet can be shown from then on. */
  readonly loaded: Promise<void>
  /** Stops the loading at its next step. What was loaded stays, and `processDelayInfo` goes on from there. */
  abort(): void
  /** Ends the loading for good, as of a workbook that is closed, and keeps nobody waiting. */
  end(): void
  /** Finishes the loading. Answers whether the first sheet looks different than before. */
  processDelayInfo(): Promise<boolean>
  /** Whether the end of the loading changed cells of the first sheet, not just drawings, which can be drawn alone. */
  hasNewCells(): boolean
}

export function loadWorkbookAsync(
  workbook: Workbook,
  snapshot: WorkbookSnapshot,
  { activeId, onActiveInit, runCalculator = true, isTop = false }: LoadingOptions = {},
): LoadingHandle {
  let isEnded = false
  /** Set while the loading is stopped. */
  let stop: Deferred | undefined
  let lateChange: LateChange = false
  const steps = loadSheets(workbook, snapshot, activeId, () => !isEnded)

  const goOn = () => {
    stop?.resolve()
    stop = undefined
  }
  /** Waits while the loading is stopped. False once it has ended. */
  const mayGoOn = async () => {
    while (stop) await stop.promise
    return !isEnded
  }

  const loadUntilShown = async () => {
    for (;;) {
      const { done, value } = await steps.next()
      if (done || !(await mayGoOn())) return
      if (value.state === loadingState.active) await onActiveInit?.()
      if (!(await mayGoOn())) return
      if (value.state === loadingState.complete || isTop) return
    }
  }
  const loaded = loadUntilShown().catch(async error => {
    // The workbook may be gone by then.
    if (await mayGoOn()) throw error
  })
  // Whoever waits for the end hears of a failure; until then it is no unhandled one.
  loaded.catch(() => {})

  const finish = async () => {
    await loaded
    if (!(await mayGoOn())) return false
    let step = await steps.next()
    while (!step.done) step = await steps.next()
    // The workbook may be gone by then, too: nothing is to be computed for it.
    if (!(await mayGoOn())) return false
    if (runCalculator && workbook.canCompute()) workbook.getAsyncCalculator().start()
    lateChange = step.value ?? false
    return lateChange !== false
  }
  let finished: Promise<boolean> | undefined

  return {
    loaded,
    abort() {
      stop ??= new Deferred()
    },
    end() {
      isEnded = true
      goOn()
    },
    processDelayInfo() {
      goOn()
      finished ??= finish().catch(async error => {
        if (await mayGoOn()) throw error
        return false
      })
      return finished
    },
    hasNewCells: () => lateChange === 'cells',
  }
}

/** Loads all sheets on the caller's turn. One that has no cells in the snapshot is left out. */
export function loadWorkbook(
  workbook: Workbook,
  snapshot: WorkbookSnapshot,
  { runCalculator = true }: Pick<LoadingOptions, 'runCalculator'> = {},
): void {
  initWorkbookData(workbook, snapshot)
  const ids = snapshot.index.order.filter(id => Object.hasOwn(snapshot, id))
  const sheets = ids.map(id => createSheet(workbook, snapshot, id))
  for (const sheet of sheets) sheet.notifyDataReady()
  for (const sheet of sheets) sheet.notifyPluginsReady()
  recalcUnknownLinks(workbook)
  if (runCalculator && workbook.canCompute()) workbook.getAsyncCalculator().start()
}
