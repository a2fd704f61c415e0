/*
 * Checks how `dispatchKey` offers a key to several maps in turn, and when it cancels the browser's
 * action.
 */
import { expect, it } from 'vitest'
import { createKeyMap, dispatchKey } from './key-map.ts'

/**
 * Without `cancelable`, `preventDefault` would have no effect and `defaultPrevented` would stay
 * false.
 */
const press = (keyCode: number, modifiers: KeyboardEventInit = {}) =>
  new KeyboardEvent('keydown', { keyCode, cancelable: true, ...modifiers })

it('gives a key to the first map that handles it', () => {
  const log: string[] = []
  // `push` gives the new length, so `&& false` is needed to decline the key; the other maps return
  // that number and so handle it.
  const passing = createKeyMap({ Left: () => log.push('seen') && false })
  const first = createKeyMap({ Left: () => log.push('first') })
  const second = createKeyMap({ Left: () => log.push('second') })

  const event = press(37)
  expect(dispatchKey(event, null, passing, first, second)).toBe(true)
  expect(log).toEqual(['seen', 'first'])
  expect(event.defaultPrevented).toBe(true)
})

it('leaves a key without a binding to the browser', () => {
  const map = createKeyMap({ 'Ctrl-Shift-G': () => {} })
  const plain = press(71)
  expect(dispatchKey(plain, map)).toBe(false)
  expect(plain.defaultPrevented).toBe(false)
  expect(dispatchKey(press(71, { ctrlKey: true, shiftKey: true }), map)).toBe(true)
})
