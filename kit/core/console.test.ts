/*
 * Checks which messages reach the console with the build flags off, so that the page's address
 * alone decides about debug mode. Recorders replace both console methods and fill one shared list,
 * method name first.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { consoleWarn, deprecate, remind } from './console.ts'

vi.mock('./build.ts', () => ({ __DEV__: false, __TEST__: false, isServer: false }))

const written: unknown[][] = []
beforeEach(() => {
  written.length = 0
  for (const method of ['warn', 'error'] as const) {
    vi.spyOn(console, method).mockImplementation((...values) => written.push([method, ...values]))
  }
})
afterEach(() => {
  vi.restoreAllMocks()
  // Drops the query, else `jsDebug=script` from one test would turn the warnings of the next into
  // errors.
  history.replaceState(null, '', location.pathname)
})

it('reminds developers only where the page asks for it', () => {
  remind('Name this button.')
  expect(written).toEqual([])
  history.replaceState(null, '', '?jsDebug=script')
  remind('Name this button.', {}, 3)
  expect(written).toEqual([['error', '[OrliVueComponents] Name this button.', 3]])
})

it('always tells of old names', () => {
  deprecate('menuAlign', 'alignment')
  consoleWarn('x')
  expect(written).toEqual([
    [
      'warn',
      "[OrliVueComponents] [DEPRECATED] 'menuAlign' is deprecated, use 'alignment' instead.",
    ],
    ['warn', '[OrliVueComponents] x'],
  ])
})
