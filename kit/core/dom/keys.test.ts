/*
 * Builds keydown events by hand and checks what the key tests make of them. Numeric codes count
 * only where an event has no name, and the expected shortcut key depends on the system that runs
 * the tests.
 */
import { expect, it } from 'vitest'
import { isMac } from '#common/browser.ts'
import { isArrowKey, isCtrl, isEnter, isLeftArrow, isSpace } from './keys.ts'

const key = (init: KeyboardEventInit) => new KeyboardEvent('keydown', init)

it('tells keys by name, and by code only where there is no name', () => {
  expect(isEnter(key({ key: 'Enter' }))).toBe(true)
  expect(isEnter(key({ key: '', keyCode: 13 }))).toBe(true)
  expect(isEnter(key({ key: 'a', keyCode: 13 }))).toBe(false)
  // These events have an empty `key`, which `isSpace` doesn't read: it goes by `code`, then by
  // `keyCode`.
  expect(isSpace(key({ code: 'Space' }))).toBe(true)
  expect(isSpace(key({ code: 'KeyA', keyCode: 32 }))).toBe(false)
  expect(isSpace(null)).toBe(false)
})

it('knows the short names of arrows one by one, not as arrow keys', () => {
  expect(isLeftArrow(key({ key: 'Left' }))).toBe(true)
  expect(isArrowKey(key({ key: 'Left' }))).toBe(false)
  expect(isArrowKey(key({ key: 'ArrowLeft' }))).toBe(true)
})

it('takes the shortcut key of the system', () => {
  expect(isCtrl(key({ ctrlKey: true }))).toBe(!isMac)
  expect(isCtrl(key({ metaKey: true }))).toBe(isMac)
  expect(isCtrl()).toBe(false)
})
