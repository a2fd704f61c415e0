import { yieldToEventLoop } from '#common/waiting/event-loop.ts'
import { LocaleHelper } from '../../locale/locale-helper.ts'
import { loadWorkbookAsync } from '../../workbook/load-snapshot.ts'
import type { FeatureJson, WorkbookSnapshot } from '../../workbook/snapshot.ts'
import type { Workbook } from '../../workbook/workbook.ts'

/**
 * Loads a linked workbook beside the one that reads it. The commands are those given since the snapshot
 * was made.
 */
export async function loadExternalWorkbook(
  snapshot: WorkbookSnapshot,
  commands: readonly FeatureJson[] | null | undefined,
  host: Workbook,
): Promise<Workbook> {
  const workbook = host.createAlike(new LocaleHelper(snapshot.locale, snapshot.locale_info))
  const replay = host.createCommandReplay?.(workbook)
  if (commands?.length && !replay) {
    throw new Error('Commands of a linked workbook need an editor that repeats them')
  }
  await loadWorkbookAsync(workbook, snapshot).processDelayInfo()
  for (const command of commands ?? []) {
    replay!(command)
    await yieldToEventLoop()
  }
  return workbook
}
