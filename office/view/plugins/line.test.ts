/*
 * Checks how requests for overlays pass through LinePlugin: they wait until a flush finds their
 * line on display, and are then computed or dropped. A helper opens a view with a fake source of
 * overlays, so results depend on the state of the lines and not on text layout. Flushes are run by
 * hand, since their number and order decide what each test sees.
 */
import { expect, it, vi } from 'vitest'
import { EditorPlugin } from '../core/plugin-host/editor-plugin.ts'
import { PluginSpec } from '../core/plugin-host/plugin-spec.ts'
import { PmElement } from '../core/pm-element/pm-element.ts'
import { openView } from '../testing/test-view.ts'
import { DocumentDrawPlugin } from './draw.ts'
import { LinePlugin } from './line.ts'

const rect = { left: 0, top: 0, right: 1, bottom: 1 }

/**
 * Found by its plugin name when overlays are computed. Giving one overlay whatever the offsets
 * keeps the expected counts equal to the number of lines.
 */
class FakeDomPos extends EditorPlugin {
  static override readonly pluginName = 'dompos'

  computeInlineOverlays(lineDom: Element) {
    return [{ lineDom, rect }]
  }
}

function openLines(count: number, options?: object) {
  const plugins = [DocumentDrawPlugin, FakeDomPos].map(plugin => new PluginSpec(plugin))
  const view = openView({ plugins: [...plugins, new PluginSpec(LinePlugin, options)] })
  view.flush()
  const lines = Array.from({ length: count }, () => document.createElement('div'))
  view.wrapper.append(...lines)
  const plugin = view.getPlugin('line')!
  const request = (lineDom: Element, options?: object) =>
    plugin.requestDrawingInlineOverlaysByRange({ lineDom, startOffset: 0, endOffset: 1 }, options)
  return { view, plugin, lines, request }
}

it('works out five lines in a flush and tells who listens', async () => {
  const { view, plugin, lines, request } = openLines(7)
  const compute = vi.spyOn(plugin, 'computeInlineOverlays')
  const updated: number[] = []
  view.addEventListener('lineDomUpdate', changed => updated.push(changed.length))
  // An undefined result from `onProgress` counts as consent, so these lines still report their
  // update.
  const overlays = lines.map(line => request(line, { onProgress: () => undefined }))
  view.flush()
  expect(compute).toHaveBeenCalledTimes(5)
  // Five of seven lines leave two, which are scheduled again in a microtask. This await lets it
  // run before the next flush.
  await overlays[0]
  view.flush()
  expect(compute).toHaveBeenCalledTimes(7)
  expect((await Promise.all(overlays)).map(found => found?.length)).toEqual(Array(7).fill(1))
  view.flush()
  expect(updated.reduce((sum, count) => sum + count)).toBe(7)
})

it('gives nothing for a line that changed, or when nobody wants it any more', async () => {
  const { view, plugin, lines, request } = openLines(3)
  const [changed, hidden, wanted] = [lines[0]!, lines[1]!, lines[2]!]
  hidden.style.display = 'none'
  const controller = new AbortController()
  const results = [changed, hidden, wanted].map(line =>
    request(line, { signal: controller.signal }),
  )
  new PmElement(changed).bumpVersion()
  view.flush()
  // Only the hidden line still waits: the changed one failed on its version, and the wanted one
  // was computed.
  expect(plugin.queue.getWaitingCount()).toBe(1)
  await results[2]
  controller.abort()
  expect(await Promise.all(results)).toEqual([undefined, undefined, [{ lineDom: wanted, rect }]])
})

it('gives nothing for a line that left the page', async () => {
  const { view, plugin, lines, request } = openLines(1)
  const result = request(lines[0]!)
  lines[0]!.remove()
  view.flush()
  expect(await result).toBeUndefined()
  expect([plugin.hibernationDomMap.size, plugin.queue.getWaitingCount()]).toEqual([0, 0])
})

// Zero is falsy and falls back to 5, while -3 gets past that and is raised to 1.
it.each([
  [{}, 5],
  [{ lineTaskConcurrency: 0 }, 5],
  [{ lineTaskConcurrency: -3 }, 1],
])('with %j takes %i lines', (options, count) => {
  expect(openLines(0, options).plugin.lineTaskConcurrency).toBe(count)
})
