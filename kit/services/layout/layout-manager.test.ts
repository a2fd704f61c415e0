/*
 * Checks LayoutManager without mounting an app: which type names it accepts, and which rule wins
 * once an application's graph is merged with the kit's own. Plain objects stand in for layout
 * nodes, and only the sibling index tells them apart.
 */
import { expect, it } from 'vitest'
import { createApp } from 'vue'
import { LayoutManager } from './layout-manager.ts'

it('knows the layout types, groups among them', () => {
  const manager = new LayoutManager(createApp({}), { types: { window: { popover: true } } })
  const types = ['window', 'window.modal', 'window.popover', 'form', 'window.popup', 'constructor']
  expect(types.filter(type => manager.isTypeValid(type))).toEqual(types.slice(0, 4))
})

it("lays an application's rules over its own by position", () => {
  const graph = { fieldset: [{ filter: /^fieldset/, styles: { 'layout-padding': '1px' } }] }
  const node = { type: 'fieldset', parent: null, children: [], getSiblingIndex: () => 3 }
  const paddingOf = (manager: LayoutManager) => manager.getLayoutData(node).styles['layout-padding']
  expect(paddingOf(new LayoutManager(createApp({}), { graph }))).toBe('1px')
  const first = { ...node, getSiblingIndex: () => 0 }
  const manager = new LayoutManager(createApp({}), { graph })
  expect(manager.getLayoutData(first).styles['layout-padding']).toBe('0 0 0 0')
  // `first` has been looked up already, so its old padding would come back here if addGraph left
  // the cache full.
  manager.addGraph({})
  expect(manager.getLayoutData(first)).toMatchObject({ styles: {}, priority: -1 })
})
