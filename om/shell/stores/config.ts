/*
 * Keeps the host's options in a Pinia store, where the rest of the viewer reads them. `init` fills
 * in defaults and replaces the values whole; the refs are shallow, so a change inside a value goes
 * unnoticed. Questions about a type go to its template in `types`, or to the default type's where
 * it has none.
 */
import { defineStore } from 'pinia'
import { computed, shallowRef } from 'vue'
import { isMobileDevice } from '#common/browser.ts'
import { own } from '#common/own.ts'
import { itemTypeOfExtension } from '../types/file-types.ts'
import type { ItemTemplate } from '../types/item-config.ts'
import type { ItemType } from '../types/item-type.ts'
import { ViewerAction } from '../types/viewer-action.ts'
import './pinia.ts'
import { mergeTypeConfig, type ToolbarActionOrder, type TypeTemplate } from './type-config.ts'
import type {
  ClosePrevention,
  FileTypeIconFunction,
  HighlightSettings,
  ViewerOptions,
} from './viewer-options.ts'

/**
 * One array for all types without an order of their own, so it must not be changed in place. The
 * nested entry groups its items.
 */
const defaultToolbarOrder: ToolbarActionOrder = [
  ViewerAction.SHARE,
  ViewerAction.PRINT,
  ViewerAction.DOWNLOAD,
  {
    items: [
      ViewerAction.SEARCH,
      ViewerAction.DETAILED_INFO,
      ViewerAction.OPEN_TAB,
      ViewerAction.OPEN_EXTERNAL,
    ],
  },
]

/**
 * Stands in for a missing adapter, so that callers needn't test for one.
 */
const unchanged = (url: string): string => url

/** The host's settings. They change only through `init`. */
export const useConfigStore = defineStore('config', () => {
  const urlAdapter = shallowRef(unchanged)
  const getFileTypeIconUrl = shallowRef<FileTypeIconFunction | null>(null)
  const preloadCount = shallowRef(1)
  const preventClose = shallowRef<ClosePrevention>({
    default: false,
    // On a phone, most taps beside the document are not meant to close it.
    clickBackground: isMobileDevice,
  })
  const hideHeader = shallowRef(false)
  const extraTop = shallowRef(0)
  const highlight = shallowRef<HighlightSettings>({})
  /** which type a file ending has; `types` has the settings of each type */
  const typesMap = shallowRef<Readonly<Record<string, ItemType>>>({})
  const defaultType = shallowRef(mergeTypeConfig())
  const types = shallowRef<Readonly<Record<string, TypeTemplate>>>({})

  function init(options: ViewerOptions): void {
    // Options left out go back to their defaults here, except the icon function, the close
    // prevention and the highlight settings, which keep their values.
    urlAdapter.value = options.urlAdapter ?? unchanged
    const hostIconUrl = options.getFileTypeIconUrl
    if (hostIconUrl) {
      // Reads the adapter on each call, so the one set last applies. An empty answer is passed on
      // as it is, since an adapter could make an address of it.
      getFileTypeIconUrl.value = (...request) => {
        const url = hostIconUrl(...request)
        return url ? urlAdapter.value(url) : url
      }
    }
    preloadCount.value = options.preloadCount ?? 1
    // null means that the host says nothing; the phone's rule for background taps then stays in
    // force.
    preventClose.value = closePreventionOf(options) ?? preventClose.value
    hideHeader.value = options.hideHeader ?? false
    extraTop.value = options.extraTop ?? 0
    highlight.value = options.highlight ?? highlight.value
    // A copy, so that the host's later changes to its own map have no effect.
    typesMap.value = { ...options.typesMap }
    const base = options.defaultType ?? {}
    defaultType.value = mergeTypeConfig(base)
    // The host's default type goes into each entry here, since a type with an entry no longer
    // falls back to `defaultType`. Entries without a config are dropped, and such types do fall
    // back.
    types.value = Object.fromEntries(
      Object.entries(options.types ?? {}).flatMap(([type, config]) =>
        config ? [[type, mergeTypeConfig(config, base)]] : [],
      ),
    )
  }

  const templateOf = (type: ItemType): TypeTemplate => own(types.value, type) ?? defaultType.value

  // An explicit false for one way wins over the default: `{ default: true, closeButton: false }`
  // prevents all but the button.
  const prevents = (way: 'clickBackground' | 'hotkey' | 'closeButton') =>
    computed(() => preventClose.value[way] ?? preventClose.value.default ?? false)

  // Pinia takes only the refs returned here as state, so a new setting has to be listed too.
  return {
    urlAdapter,
    getFileTypeIconUrl,
    preloadCount,
    preventClose,
    hideHeader,
    extraTop,
    highlight,
    typesMap,
    defaultType,
    types,
    preventClickBackgroundClose: prevents('clickBackground'),
    preventHotkeyClose: prevents('hotkey'),
    preventCloseButton: prevents('closeButton'),
    init,
    getItemType: (extension: string): ItemType =>
      own(typesMap.value, extension) ?? itemTypeOfExtension(extension),
    getItemConfigTemplate: (type: ItemType): ItemTemplate => templateOf(type).config,
    getToolbarActionOrder: (type: ItemType): ToolbarActionOrder =>
      templateOf(type).toolbarActionOrder ?? defaultToolbarOrder,
    getPreviewableSize: (type: ItemType) => templateOf(type).previewableSize,
    getPreviewableExtensions: (type: ItemType) => templateOf(type).previewableExtensions,
  }
})

/**
 * `preventClose` goes before `autoClose`. A boolean sets only the default, which drops the phone's
 * rule for the background. `autoClose` is about the background alone: false gives
 * `clickBackground: true`, and the hotkey and the button stay free.
 */
function closePreventionOf({ preventClose, autoClose }: ViewerOptions): ClosePrevention | null {
  if (typeof preventClose === 'boolean') return { default: preventClose }
  if (preventClose) return { ...preventClose }
  return typeof autoClose === 'boolean' ? { default: false, clickBackground: !autoClose } : null
}
