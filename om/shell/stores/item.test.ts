/*
 * Checks how an item's config and the settings of its type turn into visible actions, enabled
 * actions and external openers. The cases share one store, which `shown` fills anew through
 * `setItem`.
 */
import { expect, it } from 'vitest'
import { BaseItem } from '../items/base-item.ts'
import type { ItemConfig } from '../types/item-config.ts'
import { useItemStore } from './item.ts'

function shown(config: Partial<ItemConfig>, typeActions = {}) {
  const store = useItemStore()
  // `setItem` only adds enabled actions, so those of an earlier case would stay without this.
  store.disableAllAction()
  store.setItem(new BaseItem({ id: 1, name: 'a.pdf', size: 1, ...config }), typeActions)
  return store
}

it('lets the settings of the file decide before those of its type', () => {
  const typeActions = { share: { hidden: true, disabled: true }, print: { hidden: true } }
  const store = shown({ requestShare: true, actions: { share: { hidden: false } } }, typeActions)
  expect(store.isActionVisible('share')).toBe(true)
  expect(store.isActionVisible('print')).toBe(false)
  // The file can be shared, but it sets no `disabled` of its own, so the type's `disabled: true`
  // holds.
  expect(store.isActionEnabled('share')).toBe(false)
  // An action without settings is visible, yet it is enabled only once it has been named as
  // possible.
  expect(store.isActionVisible('constructor')).toBe(true)
  expect(store.isActionEnabled('constructor')).toBe(false)
})

it('enables what the file can do', () => {
  const store = shown({
    requestItem: false,
    requestOpenTab: true,
    requestEdit: true,
    requestCustomAction: { sign: true, fax: false },
  })
  // A custom action set to false, like fax, is left out.
  expect(Object.keys(store.actionEnabled)).toEqual(['detailedInfo', 'openTab', 'edit', 'sign'])
})

it('gives no advice on playing a video that is closed', () => {
  const store = useItemStore()
  store.videoSuggestionInfo = true
  store.clearItem()
  expect(store.videoSuggestionInfo).toBe(false)
})

it('offers other applications only where opening with them is visible', () => {
  const requestExternal = { getOpener: () => ['Office', { id: 'x', text: 'X' }] }
  expect(shown({ requestExternal }).externalOpener).toEqual([
    { id: 'Office' },
    { id: 'x', text: 'X' },
  ])
  expect(useItemStore().isActionEnabled('openExternal')).toBe(true)
  const hidden = { openExternal: { hidden: true } }
  // Hiding the action empties the list although the file has openers, and that in turn leaves the
  // action disabled.
  expect(shown({ requestExternal, actions: hidden }).externalOpener).toEqual([])
  expect(useItemStore().isActionEnabled('openExternal')).toBe(false)
})
