import { makeManager, makeSymbol, notInstalled } from '../manager.ts'
import { makePlugin } from '../plugin.ts'

type ContainerOption = string | (() => string | HTMLElement | null | undefined)

/** Above windows and menus */
const usualBase = 20_000

export interface PopupManagerOptions {
  /** `usualBase` by default, also for 0 */
  baseZIndex?: number
  /** the element, or its selector, into which popups go that have no nearer container */
  popupContainer?: ContainerOption
  /** the element, or its selector, into which tooltips go */
  tipContainer?: ContainerOption
}

/**
 * Stacks popups: whatever opens later lies above what is open. The numbers start again from the base
 * once every popup has given its own back.
 */
export class PopupManager {
  readonly baseZIndex: number
  readonly popupContainer?: ContainerOption
  readonly tipContainer?: ContainerOption
  zIndex: number
  acquireCount = 0

  constructor({ baseZIndex, popupContainer, tipContainer }: PopupManagerOptions = {}) {
    this.baseZIndex = baseZIndex || usualBase
    this.popupContainer = popupContainer
    this.tipContainer = tipContainer
    this.zIndex = this.baseZIndex
  }

  acquireZIndex(): number {
    this.acquireCount += 1
    this.zIndex += 1
    return this.zIndex
  }

  releaseZIndex(): void {
    this.acquireCount -= 1
    if (this.acquireCount > 0) return
    this.acquireCount = 0
    this.zIndex = this.baseZIndex
  }

  getPopupContainer(): string | HTMLElement | null | undefined {
    return resolve(this.popupContainer)
  }

  getTipContainerEl(): HTMLElement | undefined {
    const container = resolve(this.tipContainer)
    if (typeof container !== 'string') return container ?? undefined
    return document.querySelector<HTMLElement>(container) ?? undefined
  }
}

function resolve(option: ContainerOption | undefined): string | HTMLElement | null | undefined {
  return typeof option === 'function' ? option() : option
}

export const popupSymbol = makeSymbol<PopupManager>('popupManager')

export let usePopupManager = notInstalled<PopupManager>('PopupManagerPlugin')

export const PopupManagerPlugin = makePlugin({}, (app, options?: PopupManagerOptions) => {
  usePopupManager = makeManager(app, '$popupManager', new PopupManager(options), popupSymbol)
})

declare module 'vue' {
  interface ComponentCustomProperties {
    $popupManager?: PopupManager
  }
}
