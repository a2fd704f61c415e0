/*
 * Mounts a child app made from a parent app and records, from inside the child's setup, which
 * provided values reach it.
 */
import { expect, it } from 'vitest'
import { createApp, inject } from 'vue'
import { createChildApp, WINDOW_INJECT_SYMBOL } from './child-app.ts'

it('shares what the parent app offers, except the holder of its window', () => {
  const seen: unknown[] = []
  const parent = createApp({})
  parent.config.globalProperties.$place = 'here'
  parent.provide('service', 'shared')
  parent.provide(WINDOW_INJECT_SYMBOL, 'the parent window')
  const Child = {
    setup() {
      // The fallback 'none' shows that the key is gone, not merely overwritten.
      seen.push(inject('service'), inject(WINDOW_INJECT_SYMBOL, 'none'))
      return () => undefined
    },
  }
  const child = createChildApp(Child, null, parent)
  child.mount(document.createElement('div'))
  expect(seen).toEqual(['shared', 'none'])
  // The very same object, so a global property added to the parent later shows up in the child.
  expect(child.config.globalProperties).toBe(parent.config.globalProperties)
  expect(() => createChildApp(Child, null, undefined)).toThrow('parentApp is required')
})
