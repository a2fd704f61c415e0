/*
 * Checks the picture loader in a real view that is given just this plugin: how the queue limits
 * and shares loads, how addresses become CSS, and how task ids let copies of an element get its
 * picture. The queue test replaces the browser's loading with promises it settles by hand.
 */
import { expect, it, vi } from 'vitest'
import { Deferred } from '#common/waiting/deferred.ts'
import { PluginSpec } from '../core/plugin-host/plugin-spec.ts'
import { openView } from '../testing/test-view.ts'
import { toCssImageUrl } from './css-image-url.ts'
import { ImageLoaderPlugin } from './image-loader.ts'

const pixel = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" />'
const broken = 'data:image/gif;base64,AAAA'

/**
 * Each call opens a new view, so no address is known yet and task ids start at 0.
 */
function openLoader(): ImageLoaderPlugin {
  const view = openView({ plugins: [new PluginSpec(ImageLoaderPlugin)] })
  return view.getPlugin('image_loader')!
}

it('loads six pictures at once and each only once', async () => {
  const loader = openLoader()
  // One more than may load at once. The addresses are the indexes, so the mock finds the gate for
  // each by number.
  const gates = Array.from({ length: 7 }, () => new Deferred<string>())
  const load = vi.spyOn(loader, 'doLoadImageUrl').mockImplementation(url => gates[+url]!.promise)
  const loads = [...gates.keys()].map(index => loader.loadImageUrl(String(index)))
  // The repeated address gets the stored promise and takes no place in the queue, or two loads
  // would be waiting below instead of one.
  expect(loader.loadImageUrl('0')).toBe(loads[0])
  await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(6))
  expect(loader.taskQueue.getWaitingCount()).toBe(1)
  // Any finished load frees a place, not just the first: the seventh starts while five others are
  // still running.
  gates[3]!.resolve('3')
  await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(7))
})

it('ends what has nothing to load', async () => {
  const loader = openLoader()
  await expect(loader.taskQueue.enqueue(() => undefined)).resolves.toBe(undefined)
  // The promise is awaited first, and its result then fails the same check as a missing address.
  for (const url of ['', undefined, Promise.resolve(undefined)]) {
    await expect(loader.loadImageUrl(url)).rejects.toThrow('Loading empty image url.')
  }
})

// Quotes inside an address are escaped, so the third one stays a single url() and doesn't become
// two. In the last, the backslash is doubled and the line break dropped.
it.each([
  ['a.png', 'url("a.png")'],
  [' URL ( "a.png" )', 'url("a.png")'],
  ['a.png"), url("//spy', 'url("a.png\\"), url(\\"//spy")'],
  ['url("a\\"b")', 'url("a\\"b")'],
  ["url('a\\'b.png')", 'url("a\'b.png")'],
  ['a\\\n", url(b', 'url("a\\\\\\", url(b")'],
])('writes %j as %s', (address, css) => {
  expect(toCssImageUrl(address)).toBe(css)
})

it('gives copies of a waiting element the same picture', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const loader = openLoader()
  const container = document.createElement('div')
  const [good, bad, copy] = [new Image(), new Image(), new Image()]
  const loading = loader.loadImageDom(good, { type: 'foreground', url: pixel })
  expect(loader.loadImageDom(good)).toBe(loading)
  // Stands for a copy of the first image made while it waited: the first task of a new loader has
  // id 0.
  copy.setAttribute('data-image-loader-task', '0')
  bad.setAttribute('data-image-loader-task', loader.createTask({ type: 'foreground', url: broken }))
  container.append(copy, bad)

  // One picture that came is enough for true, though the other one fails.
  expect(await loader.loadDescendant(container)).toBe(true)
  expect([good, copy, bad].map(image => image.getAttribute('src'))).toEqual([pixel, pixel, null])
  expect(container.innerHTML).not.toContain('data-image-loader-task')
  expect(warn).toHaveBeenCalledOnce()
  // Nothing left to do.
  expect(await loader.loadDescendant(container)).toBe(true)
  // The attribute went with the first load, so there is no task to run. An empty address, in
  // contrast, is a task that succeeds by removing the picture.
  expect(await loader.loadImageDom(good)).toBe(false)
  expect(await loader.loadImageDom(good, { type: 'foreground', url: '' })).toBe(true)
  expect(good.hasAttribute('src')).toBe(false)
})
