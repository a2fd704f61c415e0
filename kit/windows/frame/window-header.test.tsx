/*
 * Checks that a double click on the title bar asks for maximizing, unless it hits a tool.
 */
import { expect, it, vi } from 'vitest'
import { mount } from '#kit/core/testing/mount.ts'
import { WindowHeader } from './window-header.tsx'

it('is maximized by a double click, but not by one on a button', () => {
  const onMaximize = vi.fn()
  const page = mount(() => <WindowHeader title="A" showHelp onMaximize={onMaximize} />)
  const doubleClick = (selector: string) =>
    page.querySelector(selector)!.dispatchEvent(new MouseEvent('dblclick', { bubbles: true }))
  // The button comes first, since the mock keeps its calls and the title's click would spoil this
  // check.
  doubleClick('.help [role="button"]')
  expect(onMaximize).not.toHaveBeenCalled()
  doubleClick('.v-window-header-title')
  expect(onMaximize).toHaveBeenCalledOnce()
})
