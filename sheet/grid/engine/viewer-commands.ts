import type { RawHighlight } from '../plugins/highlight-items.ts'
import { equipGrid } from './equip-grid.ts'
import { type InstanceKey, waitForGrid } from './viewer-instances.ts'

export async function setZoom(key: InstanceKey, factor: number): Promise<void> {
  const grid = await waitForGrid(key)
  grid?.setZoomLevel(factor)
}

/** Does nothing, as the grid follows the size of its element by itself. Hosts may call it all the same. */
export async function updateSize(_key: InstanceKey): Promise<void> {}

/** px to the right and down, also in a sheet that runs from right to left */
export async function scrollOffset(key: InstanceKey, dx: number, dy: number): Promise<void> {
  const view = (await waitForGrid(key))?.view
  view?.scrollOffset(view.reverseIfRtl(dx), dy)
}

/** Has the grid answer a key that was pressed outside it, and those that follow. */
export async function takeKey(key: InstanceKey, event: KeyboardEvent): Promise<void> {
  const grid = await waitForGrid(key)
  grid?.takeKey(event)
}

/** px: A4 on its side, within margins of 15 mm */
const printedPage = { width: 1009, height: 680 }

/** Fills a frame with the pages of all sheets. The owner of the frame prints it. */
export async function print(
  key: InstanceKey,
  title: string,
  frame: HTMLIFrameElement,
): Promise<void> {
  const grid = await equipGrid(key)
  const plugin = grid?.getPlugin('orliPrint')
  if (grid && !plugin) throw new Error("What prints sheets can't be loaded")
  const page = { ...printedPage, showGrid: true }
  await plugin?.renderToIframe(frame, title, page, {
    printRange: 'all_sheet',
    orientation: 'landscape',
  })
}

/** Marks these places and no others, and brings the first one into view. */
export async function updateHighlight(
  key: InstanceKey,
  highlights: readonly RawHighlight[],
  options?: { readonly skipScroll?: boolean },
): Promise<void> {
  const grid = await waitForGrid(key)
  const plugin = grid?.getPlugin('orliHighlight')
  await plugin?.updateHighlight(highlights, options)
}
