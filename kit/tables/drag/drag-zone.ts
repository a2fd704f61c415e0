import { addClass } from '#kit/core/dom/elements.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { getHostToolkit } from '#kit/services/host/host-desktop.ts'
import type { DragDropManager } from './drag-drop-manager.ts'
import type { DragDropTarget } from './drag-drop-target.ts'

export type Payload = Readonly<Record<string, unknown>>

type DropReport = (event: Event, zone: DragZone, source: DragDropTarget) => void
type MoveReport = (event: Event, manager: DragDropManager, source: DragDropTarget) => void

export interface DragZoneOptions {
  /** In place of the usual test, by the zone's rectangle; false keeps that. */
  readonly isOver?: ((event: Event, rect: DOMRect, source: DragDropTarget) => unknown) | false
  /** Of zones that lie over each other, the one of the highest order counts. 10 by default. */
  readonly order?: number
  /** Sources of the same id see the zone without registering it. */
  readonly draggingId?: string
  readonly zoneCls?: string
  /** The group under which the drags of the surrounding desktop find the zone */
  readonly extDDGroup?: string
  readonly notifyEnter?: MoveReport
  readonly notifyOver?: MoveReport
  readonly notifyOut?: (event: Event, source: DragDropTarget) => void
  readonly notifyDrop?: MoveReport
  readonly notifyValidDrop?: DropReport
  readonly notifyInvalidDrop?: DropReport
}

/** Where something can be dropped */
export class DragZone {
  readonly id = uuid()
  readonly options: DragZoneOptions
  readonly order: number
  readonly draggingId: string
  /** The sources that have registered the zone */
  readonly ddTargets = new Set<DragDropTarget>()
  payload: Payload
  manager: DragDropManager | undefined
  el: HTMLElement | undefined
  #removeCls: (() => void) | undefined

  constructor(element?: HTMLElement, options: DragZoneOptions = {}, payload: Payload = {}) {
    this.el = element
    this.options = options
    this.order = options.order ?? 10
    this.draggingId = options.draggingId ?? uuid()
    this.payload = payload
    if (options.zoneCls) this.updateCls(options.zoneCls)
    const { extDDGroup } = options
    if (extDDGroup) getHostToolkit()?.dd?.Registry?.register?.(this, extDDGroup)
  }

  getEl(): HTMLElement | undefined {
    return this.el
  }

  /** One class or several, in place of those that it had before */
  updateCls(cls: string): boolean {
    if (!this.el) return false
    this.#removeCls?.()
    this.#removeCls = addClass(this.el, cls)
    return true
  }

  addTarget(source: DragDropTarget): void {
    this.ddTargets.add(source)
  }

  removeTarget(source: DragDropTarget): void {
    this.ddTargets.delete(source)
  }

  purge(): void {
    for (const source of [...this.ddTargets]) source.unregisterDragZone(this)
    this.manager = undefined
    this.el = undefined
  }
}
