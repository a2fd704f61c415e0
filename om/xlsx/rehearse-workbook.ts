import { ScriptLoader } from '#common/text/characters/load-scripts.ts'
import { Deferred } from '#common/waiting/deferred.ts'
import { waitForPaint } from '#common/waiting/event-loop.ts'
import { toPreview } from '#om/office/office-item.ts'
import { appendUnseenPlace } from '#om/office/unseen-place.ts'
import { officeWorker } from '#om/office/worker-client.ts'
import type { SpareTime } from '#om/shell/spare-time.ts'
import type { WorkbookSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { getBrowserLocale } from './browser-locale.ts'
import { readWorkbook } from './read-workbook.ts'

type SheetEngine = typeof import('#sheet/grid/engine/sheet-engine.ts')

/** px; some rows and columns */
const smallSheet = { width: 400, height: 300 }

/** Has the worker read a small workbook, and shows it where nobody sees it: the first time takes longest. */
export async function rehearseWorkbook(spare: SpareTime): Promise<void> {
  const json = await officeWorker.rehearse('xlsx')
  if (!json || !(await spare.rest())) return
  // Takes a frame by itself, and is kept for `readWorkbook`.
  getBrowserLocale()
  if (!(await spare.rest())) return
  const engine = await import('#sheet/grid/engine/sheet-engine.ts')
  engine.prepareMeasuring()
  const scripts = new ScriptLoader()
  const isWanted = () => !spare.isOver
  const workbook = await readWorkbook(toPreview(json), isWanted, async () => {})
  if (!workbook) return
  // An empty sheet first: that runs half of the code, so that neither step is long enough to be felt. `sh_1` is the
  // workbook's only sheet.
  const empty = { ...workbook.snapshot, sh_1: {} }
  for (const snapshot of [empty, workbook.snapshot]) {
    if (await spare.rest()) await showUnseen(engine, snapshot, scripts, spare)
  }
}

async function showUnseen(
  engine: SheetEngine,
  snapshot: WorkbookSnapshot,
  scripts: ScriptLoader,
  spare: SpareTime,
): Promise<void> {
  const place = appendUnseenPlace(smallSheet)
  const shown = new Deferred()
  const loading = engine.init(place, snapshot, { scripts }, () => shown.resolve())
  await Promise.race([shown.promise.then(waitForPaint), spare.over])
  // What comes after the first frame is for people who do something with the sheet.
  loading.abort()
  place.remove()
}
