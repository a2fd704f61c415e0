import { getGlobalProperties } from '#kit/core/app-properties.ts'
import { isMouseEvent, on } from '#kit/core/dom/events.ts'
import { intersectWithPoint } from '#kit/core/dom/geometry.ts'
import { lockSelection } from '#kit/core/dom/selection-lock.ts'
import { makeManager, makeSymbol, notInstalled } from '#kit/core/manager.ts'
import { makePlugin } from '#kit/core/plugin.ts'
import { removeItems } from '#kit/core/remove-items.ts'
import { DragDropTarget } from './drag-drop-target.ts'
import { DragGhost } from './drag-ghost.ts'
import { DragZone } from './drag-zone.ts'
import { positionOf } from './pointer-position.ts'

/**
 * The drags of an app, one at a time: idle, pressed (a current source, no ghost yet) or dragging. It
 * doesn't use the browser's own dragging, which doesn't work by touch.
 */
export class DragDropManager {
  /** px on the page, of the press; 0 when idle */
  startX = 0
  startY = 0
  /** px that the pointer must travel first */
  readonly startThreshold = 10
  currentDragTarget: DragDropTarget | undefined
  /** The zone under the pointer at the last move */
  preEnterZone: DragZone | undefined
  readonly dragZones: DragZone[] = []

  readonly #ghost = new DragGhost()
  #unlockSelection: (() => void) | undefined
  #stopListening: (() => void) | undefined

  get globalDragZones(): readonly DragZone[] {
    return this.dragZones
  }

  get ghostEl(): HTMLElement | undefined {
    return this.#ghost.element
  }

  registerDragZone(zone: DragZone): () => void {
    this.dragZones.push(zone)
    zone.manager = this
    return () => this.destroyDragZone(zone)
  }

  destroyDragZone(zone: DragZone): void {
    removeItems(this.dragZones, zone)
    zone.purge()
  }

  registerDragTarget(source: DragDropTarget): () => void {
    source.manager = this
    return () => this.destroyDragTarget(source)
  }

  destroyDragTarget(source: DragDropTarget): void {
    source.purge()
  }

  /** Where the source may land, the first to be asked first */
  getZones(source?: DragDropTarget): readonly DragZone[] {
    if (!source) return this.dragZones
    const own = source.getTargetZones()
    const others = this.dragZones.filter(
      zone => zone.draggingId === source.draggingId && !source.isDragZoneRegistered(zone),
    )
    return [...own, ...others].sort((a, b) => b.order - a.order)
  }

  /** The zone under the pointer that takes the current source */
  isOverDragZones(event: Event, [x, y]: readonly [x: number, y: number]): DragZone | undefined {
    const source = this.currentDragTarget
    if (!this.ghostEl || !source) return undefined
    return this.getZones(source).find(({ el, options }) => {
      const rect = el?.getBoundingClientRect() ?? new DOMRect()
      if (options.isOver) return options.isOver(event, rect, source) === true
      const isInside = event.target instanceof Node && el?.contains(event.target)
      return isInside && intersectWithPoint(rect, x, y)
    })
  }

  handleMouseDown(press: Event, source: DragDropTarget): void {
    // The last release happened outside the window.
    if (this.currentDragTarget) this.handleMouseUp(press)
    this.currentDragTarget = source
    let isAllowed = false
    try {
      isAllowed = source.options.onBeforeDrag?.(press, source) !== false
    } finally {
      // Also after a callback that has failed: the next press would take this one for a drag that never ended.
      if (!isAllowed) this.currentDragTarget = undefined
    }
    if (!isAllowed) return
    const { pageX, pageY } = positionOf(press)
    this.startX = pageX
    this.startY = pageY
    const page = document.documentElement
    const stops = [
      on(page, ['mousemove', 'touchmove'], event => this.handleMouseMove(event), {
        passive: false,
      }),
      on(page, ['mouseup', 'touchend'], event => this.handleMouseUp(event)),
      on(page, 'touchcancel', event => this.#cancel(event)),
    ]
    this.#stopListening = () => {
      for (const stop of stops) stop()
    }
  }

  handleMouseMove(event: Event): void {
    if (event.cancelable) event.preventDefault()
    const source = this.currentDragTarget
    if (!source) return
    const position = positionOf(event)
    const { pageX, pageY, clientX, clientY } = position
    const distance = Math.max(Math.abs(pageX - this.startX), Math.abs(pageY - this.startY))
    if (distance < this.startThreshold) return
    if (!source.isDragging) this.startDrag(pageX, pageY)
    this.#ghost.moveTo(position, source.alignOffset)
    source.move(event)
    const zone = this.isOverDragZones(event, [clientX, clientY])
    if (zone) this.#moveOver(zone, event, source)
    else this.#moveOutside(event, source)
    this.preEnterZone = zone
  }

  #moveOver(zone: DragZone, event: Event, source: DragDropTarget): void {
    this.updateValidGhostCls()
    if (source.isEnteringZone) {
      this.updateGhostCls(source.passZone('over', event, zone))
      zone.options.notifyOver?.(event, this, source)
      if (zone === this.preEnterZone) return
      this.#leave(event, source)
    }
    this.updateGhostCls(source.passZone('enter', event, zone))
    zone.options.notifyEnter?.(event, this, source)
  }

  #moveOutside(event: Event, source: DragDropTarget): void {
    this.updateInvalidGhostCls()
    if (source.isEnteringZone) this.#leave(event, source)
  }

  #leave(event: Event, source: DragDropTarget): void {
    source.enteredZone?.options.notifyOut?.(event, source)
    this.updateGhostCls(source.passZone('out', event, this.preEnterZone))
  }

  handleMouseUp(event: Event): void {
    if (!this.currentDragTarget) return
    try {
      // A mouse may be released at a place that no move has told of; a finger can't.
      if (isMouseEvent(event)) this.handleMouseMove(event)
    } finally {
      this.#release(event)
    }
  }

  /** The browser has taken the touch over: nothing is dropped anywhere. */
  #cancel(event: Event): void {
    const source = this.currentDragTarget
    if (!source) return
    try {
      this.#moveOutside(event, source)
    } finally {
      this.preEnterZone = undefined
      this.#release(event)
    }
  }

  #release(event: Event): void {
    const source = this.currentDragTarget
    this.startX = 0
    this.startY = 0
    this.destroyGhost()
    try {
      this.stopDrag(event)
    } finally {
      // Also after a callback that has failed, the next press begins anew.
      this.#stopListening?.()
      source?.reset()
      this.currentDragTarget = undefined
      this.preEnterZone = undefined
    }
  }

  startDrag(pageX: number, pageY: number): void {
    const source = this.currentDragTarget
    if (!source) return
    this.#unlockSelection = lockSelection()
    if (!this.ghostEl) this.createGhost()
    this.setGhostClass(source)
    const point = { pageX, pageY }
    source.begin(point)
    this.#ghost.fill(source)
    this.#ghost.moveTo(point, source.alignOffset)
  }

  /** Ends every press. For one that never became a drag, the source is told of a drop that isn't valid. */
  stopDrag(event: Event): void {
    this.#unlockSelection?.()
    const { currentDragTarget: source, preEnterZone: zone } = this
    if (!source) return
    zone?.options.notifyDrop?.(event, this, source)
    source.drop(event, zone)
    source.beforeEndDrag()
    source.end()
    this.currentDragTarget = undefined
    this.preEnterZone = undefined
  }

  createGhost(): void {
    this.#ghost.create()
  }

  destroyGhost(): void {
    this.#ghost.destroy()
  }

  hideGhost(): void {
    this.#ghost.hide()
  }

  unhideGhost(): void {
    this.#ghost.unhide()
  }

  setGhostClass({ ghostCls }: DragDropTarget): void {
    this.#ghost.setClass(ghostCls)
  }

  setGhostHtml(markup: string): void {
    this.#ghost.setHtml(markup)
  }

  updateGhostCls(cls: unknown): void {
    this.#ghost.setStatusCls(cls)
  }

  updateValidGhostCls(): void {
    this.updateGhostCls(this.currentDragTarget?.getValidStatusCls())
  }

  updateInvalidGhostCls(): void {
    this.updateGhostCls(this.currentDragTarget?.getInvalidStatusCls())
  }

  isDraggable(source: DragDropTarget): boolean {
    return source.isDraggable()
  }

  stopEvents(event: Event): void {
    event.stopPropagation()
    event.preventDefault()
  }
}

export const dragDropSymbol = makeSymbol<DragDropManager>('dragDropManager')

export let useDragDropManager = notInstalled<DragDropManager>('DragDropManagerPlugin')

export const DragDropManagerPlugin = makePlugin({}, app => {
  useDragDropManager = makeManager(app, '$ddm', new DragDropManager(), dragDropSymbol)
  const classes = { $DragZone: DragZone, $DragDropTarget: DragDropTarget }
  Object.assign(getGlobalProperties(app) ?? {}, classes)
})

declare module 'vue' {
  interface ComponentCustomProperties {
    $ddm?: DragDropManager
    $DragZone?: typeof DragZone
    $DragDropTarget?: typeof DragDropTarget
  }
}
