/*
 * Checks how the host's options become settings, by calling `init` on the store and reading its
 * getters. The tests share one store, and `init` keeps the icon function, the close prevention and
 * the highlight settings when the options don't name them, so what an earlier test set can reach a
 * later one.
 */
import { afterEach, describe, expect, it } from 'vitest'
import { ItemType } from '../types/item-type.ts'
import { ViewerAction } from '../types/viewer-action.ts'
import { useConfigStore } from './config.ts'
import type { ViewerOptions } from './viewer-options.ts'

afterEach(() => {
  // `init` never clears this function, so the test has to.
  useConfigStore().getFileTypeIconUrl = null
})

function configured(options: Partial<ViewerOptions> = {}) {
  const config = useConfigStore()
  config.init({ rootEl: document.body, ...options })
  return config
}

// Expected are background click, hotkey and close button, in this order. "nothing" has to come
// first, because without either option `init` keeps the prevention of the case before; it also
// counts on a browser that isn't a phone's. In the last case `autoClose: false` alone would give
// true for the background, but `preventClose` goes first.
it.each([
  ['nothing', {}, [false, false, false]],
  ['true', { preventClose: true }, [true, true, true]],
  ['only the key', { preventClose: { hotkey: true } }, [false, true, false]],
  [
    'all but the button',
    { preventClose: { default: true, closeButton: false } },
    [true, true, false],
  ],
  ['no closing by itself', { autoClose: false }, [true, false, false]],
  ['both forms', { autoClose: false, preventClose: false }, [false, false, false]],
])('prevents closing as the host says: %s', (_, options, prevented) => {
  const config = configured(options)
  expect([
    config.preventClickBackgroundClose,
    config.preventHotkeyClose,
    config.preventCloseButton,
  ]).toEqual(prevented)
})

it('adapts the addresses of the host icons, and leaves an empty answer empty', () => {
  const config = configured({
    urlAdapter: url => `/files${url}`,
    getFileTypeIconUrl: (extension, size) => (extension ? `/${extension}/${size}` : null),
  })
  expect(config.getFileTypeIconUrl?.('pdf', 24, {})).toBe('/files/pdf/24')
  // Adapting the empty answer would turn it into an address, "/filesnull".
  expect(config.getFileTypeIconUrl?.('', 24, {})).toBeNull()
})

it('asks the type map of the host first, and only for what it holds itself', () => {
  const config = configured({ typesMap: { log: ItemType.TEXT, md: ItemType.TEXT } })
  expect(config.getItemType('log')).toBe(ItemType.TEXT)
  expect(config.getItemType('md')).toBe(ItemType.TEXT)
  expect(config.getItemType('pdf')).toBe(ItemType.PDF)
  // Every object inherits a `constructor`, so a plain lookup in the map would find a function
  // here.
  expect(config.getItemType('constructor')).toBe(ItemType.UNSUPPORT)
})

describe('the settings of a type', () => {
  const off = { hidden: true, disabled: true }
  const on = { hidden: false, disabled: false }

  it('take the short form of actions, but not that of the default type', () => {
    const config = configured({
      defaultType: { actions: { print: true, share: false }, previewableSize: 9 },
      types: { pdf: { config: { copyable: false } }, docx: { actions: { print: false } } },
    })
    // XLSX has no entry in `types` and gets the default type's own template, where the short form
    // does count.
    expect(config.getItemConfigTemplate(ItemType.XLSX).actions).toEqual({ print: on, share: off })
    expect(config.getItemConfigTemplate(ItemType.PDF)).toMatchObject({
      copyable: false,
      actions: {},
    })
    // `share` is missing: an entry in `types` takes over the default's size, but not its short
    // actions.
    expect(config.getItemConfigTemplate(ItemType.DOCX).actions).toEqual({ print: off })
    expect(config.getPreviewableSize(ItemType.PDF)).toBe(9)
  })

  it('take the long form of actions where both are given', () => {
    const config = configured({
      types: { pdf: { actions: { share: true }, config: { actions: { print: off } } } },
    })
    // The long form replaces the short one as a whole, so `share` is gone too.
    expect(config.getItemConfigTemplate(ItemType.PDF).actions).toEqual({ print: off })
  })

  it('give the toolbar an order of its own only where the host does', () => {
    const order = [ViewerAction.PRINT]
    const config = configured({ types: { pdf: { toolbarActionOrder: order } } })
    expect(config.getToolbarActionOrder(ItemType.PDF)).toBe(order)
    expect(config.getToolbarActionOrder(ItemType.DOCX)).toEqual([
      'share',
      'print',
      'download',
      { items: ['search', 'detailedInfo', 'openTab', 'openExternal'] },
    ])
  })
})
