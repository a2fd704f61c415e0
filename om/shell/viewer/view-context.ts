import { createKeyMap, dispatchKey, type KeyBindings, type KeyMap } from '#common/key-map.ts'
import { useConfigStore } from '../stores/config.ts'
import type { EventBus } from './event-bus.ts'
import { IFramePrinter } from './iframe-printer.ts'

/** What every view handler knows of the viewer around it. */
export class ViewContext {
  private readonly hotkeyMap: KeyMap
  private readonly keyUpMap = createKeyMap({})
  private originalPrinter: IFramePrinter | null = null

  constructor(readonly eventBus: EventBus) {
    this.hotkeyMap = this.createHotkeyMap()
  }

  /** The keys that work whatever is shown. */
  createHotkeyMapping(): KeyBindings {
    const { eventBus } = this
    return {
      Esc: () => eventBus.emit('popSelectorStack', useConfigStore().preventHotkeyClose),
      Left: () => eventBus.emit('prev'),
      Right: () => eventBus.emit('next'),
      'Mod-P': () => eventBus.emit('print'),
      'Mod-S': () => eventBus.emit('download'),
      'Mod-F': () => eventBus.emit('search'),
      'Mod-G': () => eventBus.emit('searchNext'),
      'Mod-Shift-G': () => eventBus.emit('searchPrev'),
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
