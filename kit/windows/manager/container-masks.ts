import { addClass } from '#kit/core/dom/elements.ts'
import type { WindowRecord } from './managed-window.ts'

export interface MaskOptions {
  /** Uses the mask that the container has already, or else the one made last. */
  readonly sharedMask?: boolean
  readonly containerEl?: HTMLElement
  /** More classes */
  readonly maskCls?: string | readonly string[]
}

/** Windows take `maskContainer` as a flag, or as the options of the mask. */
export function maskOptionsOf(maskContainer: boolean | MaskOptions): MaskOptions {
  return typeof maskContainer === 'object' ? maskContainer : {}
}

export interface ContainerMaskRecord {
  readonly id: string
  /** Ids of the windows that need the mask */
  triggeredBy: readonly string[]
  readonly el: HTMLElement
  readonly containerEl: HTMLElement
}

/** What lies between modal windows and the rest of the page */
export class ContainerMasks {
  /** In the order in which they were made */
  list: readonly ContainerMaskRecord[] = []

  add(windowId: string, containerEl: HTMLElement, { sharedMask, maskCls = [] }: MaskOptions): void {
    const shared = sharedMask && (this.find(containerEl) ?? this.list.at(-1))
    if (shared) {
      shared.triggeredBy = [...shared.triggeredBy, windowId]
      return
    }
    const el = document.createElement('div')
    addClass(el, ['v-window-container-mask', maskCls].flat().join(' '))
    // A press beside the windows leaves the focus in the uppermost one.
    el.addEventListener('mousedown', event => event.preventDefault())
    containerEl.append(el)
    const mask = { id: `${windowId}-container-mask`, triggeredBy: [windowId], el, containerEl }
    this.list = [...this.list, mask]
  }

  /** The mask goes with its last window. */
  remove(windowId: string): void {
    const mask = this.list.find(({ triggeredBy }) => triggeredBy.includes(windowId))
    if (!mask) return
    mask.triggeredBy = mask.triggeredBy.filter(id => id !== windowId)
    if (mask.triggeredBy.length > 0) return
    mask.el.remove()
    this.list = this.list.filter(other => other !== mask)
  }

  find(containerEl: HTMLElement): ContainerMaskRecord | undefined {
    return this.list.find(mask => mask.containerEl === containerEl)
  }

  /** Each mask lies right below the lowest window that needs it. */
  order(records: readonly WindowRecord[]): void {
    for (const { triggeredBy, el } of this.list) {
      const levels = records
        .filter(({ id }) => triggeredBy.includes(id))
        .map(({ component }) => component.getZIndex?.() ?? Number.POSITIVE_INFINITY)
      const lowest = Math.min(...levels)
      if (Number.isFinite(lowest)) el.style.zIndex = String(lowest - 1)
    }
  }
}
