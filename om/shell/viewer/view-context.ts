import {
  createKeyMap,
  dispatchKey,
  type KeyBinding,
  type KeyBindings,
  type KeyMap,
} from '#om/framework/input/key-map.ts'
import { useConfigStore } from '../stores/config.ts'
import { useControlStore } from '../stores/control.ts'
import { useItemStore } from '../stores/item.ts'
import { ViewerAction } from '../types/viewer-action.ts'
import type { EventBus } from './event-bus.ts'
import { IFramePrinter } from './iframe-printer.ts'

type SearchEvent = 'search' | 'searchNext' | 'searchPrev'

/** What every view handler knows of the viewer around it. */
export class ViewContext {
  readonly #hotkeyMap: KeyMap
  /** Empty: only views and their handlers do something when a key is released. */
  readonly #keyUpMap = createKeyMap({})
  #originalPrinter: IFramePrinter | null = null

  constructor(readonly eventBus: EventBus) {
    this.#hotkeyMap = this.createHotkeyMap()
  }

  /** The keys that work whatever is shown. A binding that gives false leaves its key to the browser (`dispatchKey`). */
  createHotkeyMapping(): KeyBindings {
    const { eventBus } = this
    /** Where the viewer can't search the file, the browser's own search opens. */
    const searches =
      (event: SearchEvent): KeyBinding =>
      () => {
        const isPossible = useItemStore().isActionEnabled(ViewerAction.SEARCH)
        eventBus.emit(event)
        return isPossible
      }
    return {
      Esc: () => eventBus.emit('popSelectorStack', useConfigStore().preventHotkeyClose),
      Left: () => {
        eventBus.emit('prev')
        return useControlStore().hasPrev
      },
      Right: () => {
        eventBus.emit('next')
        return useControlStore().hasNext
      },
      // Kept from the browser even where printing and saving aren't allowed: it would print or save the viewer's own page.
      'Mod-P': () => eventBus.emit('print'),
      'Mod-S': () => eventBus.emit('download'),
      'Mod-F': searches('search'),
      'Mod-G': searches('searchNext'),
      'Mod-Shift-G': searches('searchPrev'),
    }
  }

  createHotkeyMap(): KeyMap {
    return createKeyMap(this.createHotkeyMapping())
  }

  getHotkeyMap(): KeyMap {
    return this.#hotkeyMap
  }

  getKeyUpMap(): KeyMap {
    return this.#keyUpMap
  }

  /** The active handler's keys come before the global ones. True when one of them had the key. */
  dispatchHotkey(event: KeyboardEvent, handlerMap?: KeyMap | null): boolean {
    return dispatchKey(event, handlerMap, this.#hotkeyMap)
  }

  dispatchKeyUp(event: KeyboardEvent, handlerMap?: KeyMap | null): boolean {
    return dispatchKey(event, handlerMap, this.#keyUpMap)
  }

  getOriginalPrinter(): IFramePrinter {
    this.#originalPrinter ??= new IFramePrinter(document.body)
    return this.#originalPrinter
  }

  /** Prints a file unchanged. Gives whether the print dialog was opened. */
  printOriginal(url: string): Promise<boolean> {
    return this.getOriginalPrinter().print(url)
  }
}
