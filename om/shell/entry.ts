import { meetStandIns, provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { runInSlices } from '#common/waiting/run-in-slices.ts'
import { loadStringTable } from '#om/strings/lookup.ts'
import { clearItemCache } from './items/item-cache.ts'
import { loadAhead, loadItemClasses, rehearse, startOfficeReader } from './items/type-modules.ts'
import { SpareTime } from './spare-time.ts'
import { ViewerAction } from './types/viewer-action.ts'
import { Viewer } from './viewer/viewer.ts'

const spareTime = new SpareTime()
let language: string | null = null
let viewer: Promise<Viewer> | null = null
let previewCount = 0

/** Builds the viewer. Once per page: a second call fails, unless the first one did. */
async function init(lang: string): Promise<void> {
  if (viewer) throw new Error('om has been inited')
  language = lang
  await openViewer(lang)
}

/** Tries again after a failure, which may have been the network's. */
function openViewer(lang: string): Promise<Viewer> {
  viewer ??= createViewer(lang).catch(error => {
    viewer = null
    throw error
  })
  return viewer
}

/**
 * Shows a file, once the viewer is hidden. While it shows another one, only the context menu is
 * set. Doesn't wait for the file to load. The size is 0 where nobody knows it.
 */
async function preview(
  name: string,
  size: number | undefined,
  requestUrl: string,
  allowContextMenu = false,
): Promise<void> {
  if (language === null) throw new Error('init first')
  spareTime.end()
  const knownSize = size ?? 0
  loadAhead(name, knownSize).catch(() => {
    // Opening the file loads the same, and tells of a failure.
  })
  const readyViewer = await openViewer(language)
  document.documentElement.dataset.omAllowContextMenu = String(allowContextMenu)
  const id = String(previewCount++)
  readyViewer.show([{ id, name, size: knownSize, requestUrl }])
}

async function createViewer(lang: string): Promise<Viewer> {
  loadItemClasses()
  await loadStringTable(lang)
  const created = new Viewer({
    rootEl: document.body,
    hideHeader: true,
    // The app has its own buttons around the viewer.
    defaultType: {
      actions: Object.fromEntries(Object.values(ViewerAction).map(action => [action, false])),
    },
  })
  // Every preview has an id of its own, so nothing of a closed file is ever asked for again.
  created.on('hide', clearItemCache)
  getReady().catch(() => {
    // The first file does all of it by itself, and tells of a failure.
  })
  return created
}

async function getReady(): Promise<void> {
  if (!(await spareTime.rest())) return
  // The first office file would have to wait for both.
  await startOfficeReader()
  await provideFittedFonts()
  await runInSlices(meetStandIns(), () => !spareTime.isOver)
  await rehearse(spareTime)
}

const OM = { init, preview }

declare global {
  interface Window {
    OM: typeof OM
  }
}

window.OM = OM
