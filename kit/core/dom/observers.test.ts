/*
 * Runs the shared observers on a real element in the page, so its layout and the browser's own
 * reports decide the results. Reports come asynchronously: the tests wait for those they expect,
 * and allow 50 ms for one that has to stay away. The element is new for each test, since listeners
 * are kept by element.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import {
  addIntersectionListener,
  addResizeListener,
  removeIntersectionListener,
} from './observers.ts'

let element: HTMLElement
beforeEach(() => {
  element = document.body.appendChild(document.createElement('div'))
  element.style.cssText = 'width: 100px; height: 10px'
})
afterEach(() => element.remove())

it('reports sizes to each listener until it is removed, whatever the others do', async () => {
  // Errors of handlers end up in `reportError`; the spy counts them and keeps them from reaching
  // the window.
  const reportError = vi.spyOn(window, 'reportError').mockImplementation(() => {})
  const scope = {}
  const widths: unknown[] = []
  // Added first, so that it throws before the other listener has had its turn.
  const removeBroken = addResizeListener(element, () => {
    throw new Error('broken listener')
  })
  const remove = addResizeListener(
    element,
    function (this: unknown, entry) {
      widths.push([this === scope, entry.contentRect.width])
    },
    scope,
  )
  await vi.waitFor(() => expect(widths).toEqual([[true, 100]]))
  expect(reportError).toHaveBeenCalledOnce()

  removeBroken()
  element.style.width = '50px'
  await vi.waitFor(() => expect(widths.at(-1)).toEqual([true, 50]))

  remove()
  // A new first listener has the element observed afresh, so a report surely goes out, and the
  // removed listener must not get it.
  const last = vi.fn()
  addResizeListener(element, last)
  await vi.waitFor(() => expect(last).toHaveBeenCalled())
  expect(widths).toHaveLength(2)
  reportError.mockRestore()
})

it('reports whether an element is in view', async () => {
  const seen: boolean[] = []
  const listener = (entry: { isVisible: boolean }) => seen.push(entry.isVisible)
  addIntersectionListener(element, listener)
  await vi.waitFor(() => expect(seen).toEqual([true]))
  element.style.display = 'none'
  await vi.waitFor(() => expect(seen).toEqual([true, false]))
  removeIntersectionListener(element, listener)
  element.style.display = ''
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(seen).toEqual([true, false])
})

it('watches an element by the options of its first listener, until the last one has gone', async () => {
  // The element ends 40 px above the viewport: out of view by itself, but in view with a margin of
  // 100 px.
  element.style.cssText = 'position: fixed; left: 0; top: -50px; width: 100px; height: 10px'
  const firstReport = (options?: IntersectionObserverInit) =>
    new Promise<boolean>(resolve => {
      const remove = addIntersectionListener(
        element,
        entry => {
          remove?.()
          resolve(entry.isVisible)
        },
        undefined,
        options,
      )
    })
  // Each call removes its listener before it resolves, so the next one is a first listener again
  // and its own options count.
  expect(await firstReport({ root: document, rootMargin: '100px' })).toBe(true)
  expect(await firstReport()).toBe(false)
  expect(await firstReport({ root: document, rootMargin: '100px' })).toBe(true)
})
