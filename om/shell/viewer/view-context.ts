import {
  createKeyMap,
  dispatchKey,
  type KeyBinding,
  type KeyBindings,
  type KeyMap,
} from '#common/key-map.ts'
import { useConfigStore } from '../stores/config.ts'
import { useControlStore } from '../stores/control.ts'
import { useItemStore } from '../stores/item.ts'
import { ViewerAction } from '../types/viewer-action.ts'
import type { EventBus } from './event-bus.ts'
import { IFramePrinter } from './iframe-printer.ts'

type ActionEvent = 'download' | 'search' | 'searchNext' | 'searchPrev'

/** What every view handler knows of the viewer around it. */
export class ViewContext {
  private readonly hotkeyMap: KeyMap
  private readonly keyUpMap = createKeyMap({})
  private originalPrinter: IFramePrinter | null = null

  constructor(readonly eventBus: EventBus) {
    this.hotkeyMap = this.createHotkeyMap()
  }

  /** The keys that work whatever is shown. What can't be done now is left to the browser. */
  createHotkeyMapping(): KeyBindings {
    const { eventBus } = this
    const asks =
      (event: ActionEvent, action: ViewerAction): KeyBinding =>
      () => {
        const isPossible = useItemStore().isActionEnabled(action)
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
      // Where this may not be, the browser would print an empty page.
      'Mod-P': () => eventBus.emit('print'),
      'Mod-S': asks('download', ViewerAction.DOWNLOAD),
      'Mod-F': asks('search', ViewerAction.SEARCH),
      'Mod-G': asks('searchNext', ViewerAction.SEARCH),
      'Mod-Shift-G': asks('searchPrev', ViewerAction.SEARCH),
    }
  }

  createHotkeyMap(): KeyMap {
    return createKeyMap(this.createHotkeyMapping())
  }

  getHotkeyMap(): KeyMap {
    return this.hotkeyMap
  }

  getKeyUpMap(): KeyMap {
    return this.keyUpMap
  }

  /** The active handler's keys come before the global ones. True when one of them had the key. */
  dispatchHotkey(event: KeyboardEvent, handlerMap?: KeyMap | null): boolean {
    return dispatchKey(event, handlerMap, this.hotkeyMap)
  }

  dispatchKeyUp(event: KeyboardEvent, handlerMap?: KeyMap | null): boolean {
    return dispatchKey(event, handlerMap, this.keyUpMap)
  }

  getOriginalPrinter(): IFramePrinter {
    this.originalPrinter ??= new IFramePrinter(document.body)
    return this.originalPrinter
  }

  /** Prints a file unchanged. Gives whether the print dialog was opened. */
  printOriginal(url: string): Promise<boolean> {
    return this.getOriginalPrinter().print(url)
  }
}
