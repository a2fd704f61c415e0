/*
 * Opens a second sheet while the part named "tools" is held back, then lets it come and expects
 * the sheet's picture to be laid over the grid. The order matters: the sheet has to be current
 * before the plugins arrive, so that drawing it can't have made the overlay already.
 */
import { expect, it, vi } from 'vitest'
import { Deferred } from '#common/waiting/deferred.ts'
import type { WorkbookSnapshot } from '../../model/workbook/snapshot.ts'
import { Workbook } from '../../model/workbook/workbook.ts'
// Loaded with the test, so that they come at once when they are asked for.
import '../../features/drawings/chart-expiry-drawing-plugin.ts'
import '../grid-plugins.ts'
import './formulas.ts'
import { PartLoader } from './part-loader.ts'
import { destroy, init } from './sheet-engine.ts'

it('shows the pictures of a sheet that somebody opened before they could be laid over it', async () => {
  const slow = new Deferred<void>()
  class SlowLoader extends PartLoader {
    override async load<Part>(name: string, load: () => Promise<Part>) {
      // Other parts load without waiting, so the cells can be shown meanwhile.
      if (name === 'tools') await slow.promise
      return super.load(name, load)
    }
  }
  const place = document.createElement('div')
  place.style.cssText = 'position: fixed; left: 0; top: 0; width: 600px; height: 400px'
  document.body.append(place)
  const pos = { type: 0, top: 20, left: 20, width: 90, height: 60 }
  const snapshot = {
    index: { order: ['sh_1', 'sh_2'], sheets: { sh_1: { title: 'A' }, sh_2: { title: 'B' } } },
    style: { styles: [], fonts: [], fills: [], alignments: [], borders: [], numberFormats: [] },
    sh_1: { cells: {} },
    sh_2: { cells: {}, drawing: [{ id: 'd1', type: 'img', path: 'a.png', pos }] },
  } as unknown as WorkbookSnapshot

  // Looked up only when `open` runs, as the place is still empty here.
  const tab = () =>
    [...place.querySelectorAll('[role="tab"]')].find(one => one.textContent === 'B')!
  const open = () =>
    tab().dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))
  // The spy still calls the real method, so the sheet does change.
  const setCurrent = vi.spyOn(Workbook.prototype, 'setCurrent')
  const end = init(place, snapshot, { parts: new SlowLoader() }, open).next()
  // Resolving `slow` before this would let the plugins come first, and the test would pass without
  // the late `renderOverlays` of `equipGrid`.
  await expect.poll(() => setCurrent.mock.lastCall).toEqual(['sh_2'])
  slow.resolve()
  const key = await end
  await expect.poll(() => place.innerHTML).toContain('orli-o-sh-drawing-overlay')
  destroy(key)
  place.remove()
})
