import { isTouchEvent, on } from '#kit/core/dom/events.ts'
import { canDrag } from '#kit/core/dom/pointer-drag.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { removeItems } from '#kit/core/remove-items.ts'
import { AutoScroll } from './auto-scroll.ts'
import type { DragDropManager } from './drag-drop-manager.ts'
import type { DragZone, Payload } from './drag-zone.ts'
import { type PagePoint, positionOf } from './pointer-position.ts'

/** px from the pointer to the ghost, on both axes */
const usualOffset = 20

type Zone = DragZone | undefined
/** An answer of false refuses the step that it is asked about. */
type ZoneQuestion = (event: Event, zone: Zone) => unknown
/** A text that it answers with becomes the ghost's status class. */
type ZoneStep = (event: Event, zone: Zone, source: DragDropTarget) => unknown
type DropStep = (event: Event, zone: Zone, source: DragDropTarget) => void

export interface DragSourceOptions {
  /** Scrolls while the pointer is beyond its edges. */
  readonly autoScrollElement?: Element | false
  /** Zones of the same id need no registration. */
  readonly draggingId?: string
  /** px from the pointer to the ghost; 0 counts as not given. */
  readonly offsetX?: number
  readonly offsetY?: number
  readonly ghostCls?: string
  readonly validGhostCls?: string
  readonly invalidGhostCls?: string
  readonly getTargetEl?: () => Node
  readonly getTargetContent?: (source: DragDropTarget) => string
  /** Fills the ghost, and may give a function that cleans up. */
  readonly renderGhost?: (ghost: HTMLElement) => (() => void) | undefined

  readonly onBeforeDrag?: (event: Event, source: DragDropTarget) => unknown
  readonly startDrag?: (pageX: number, pageY: number, source: DragDropTarget) => void
  readonly onDrag?: (event: Event, source: DragDropTarget) => void
  readonly onBeforeDragEnter?: ZoneQuestion
  readonly onDragEnter?: ZoneStep
  readonly onBeforeDragOver?: ZoneQuestion
  readonly onDragOver?: ZoneStep
  readonly onBeforeDragOut?: ZoneQuestion
  readonly onDragOut?: ZoneStep
  readonly onBeforeDrop?: (event: Event) => unknown
  readonly onDrop?: (
    event: Event,
    zone: Zone,
    source: DragDropTarget,
    result: { readonly valid: boolean },
  ) => void
  readonly onValidDrop?: DropStep
  readonly onInvalidDrop?: DropStep
  readonly endDrag?: (source: DragDropTarget) => void
}

/** What an element that can be dragged carries */
export interface DraggableElement extends HTMLElement {
  _markDraggable?: boolean
  _ddTarget?: DragDropTarget
  /** Still true for the click that follows the release */
  __isDragging?: boolean
}

/** The steps at which a source is told that it enters a zone, is over it or leaves it */
const zoneSteps = {
  enter: ['onBeforeDragEnter', 'onDragEnter'],
  over: ['onBeforeDragOver', 'onDragOver'],
  out: ['onBeforeDragOut', 'onDragOut'],
} as const

/** An element that can be dragged, so the source of a drag, whatever its name says. The app's manager calls its steps. */
export class DragDropTarget {
  readonly options: DragSourceOptions
  readonly draggingId: string
  payload: Payload
  manager: DragDropManager | undefined
  isDragging = false
  /** The zone that the source is inside of */
  enteredZone: DragZone | undefined
  /** True for as long as the source is inside a zone, not only while it enters */
  isEnteringZone = false
  readonly targetZones: DragZone[] = []
  autoScrollElement: Element | false

  readonly #autoScroll = new AutoScroll()
  #element: DraggableElement | undefined
  #stopListening: (() => void) | undefined
  #metaProps: Map<string, unknown> | undefined

  constructor(element?: HTMLElement, options: DragSourceOptions = {}, payload: Payload = {}) {
    this.options = options
    this.payload = payload
    this.draggingId = options.draggingId ?? uuid()
    this.autoScrollElement = options.autoScrollElement ?? false
    this.el = element
  }

  get el(): DraggableElement | undefined {
    return this.#element
  }

  set el(element: DraggableElement | undefined) {
    this.#stopListening?.()
    if (this.#element) {
      delete this.#element._markDraggable
      delete this.#element._ddTarget
      delete this.#element.__isDragging
    }
    this.#element = element
    if (!element) return
    element._markDraggable = true
    element._ddTarget = this
    this.#stopListening = on(element, ['mousedown', 'long-press'], press =>
      this.handleMouseDown(press),
    )
  }

  isDraggable(): boolean {
    return this.#element?._markDraggable ?? false
  }

  get alignOffset(): readonly [x: number, y: number] {
    return [this.options.offsetX || usualOffset, this.options.offsetY || usualOffset]
  }

  /** Nothing here styles the usual class: apps know the ghost by it. */
  get ghostCls(): string {
    return this.options.ghostCls ?? 'x-dd-drag-proxy'
  }

  getValidStatusCls(): string {
    return this.options.validGhostCls ?? 'dd-valid'
  }

  getInvalidStatusCls(): string {
    return this.options.invalidGhostCls ?? 'dd-invalid'
  }

  registerDragZone(zone: DragZone): (() => void) | undefined {
    if (this.isDragZoneRegistered(zone)) return undefined
    zone.addTarget(this)
    this.targetZones.push(zone)
    return () => this.unregisterDragZone(zone)
  }

  registerDragZones(zones: DragZone | readonly DragZone[]): () => void {
    for (const zone of [zones].flat()) this.registerDragZone(zone)
    return () => this.unregisterDragZones(zones)
  }

  unregisterDragZone(zone: DragZone): void {
    removeItems(this.targetZones, zone)
    zone.removeTarget(this)
  }

  unregisterDragZones(zones: DragZone | readonly DragZone[]): void {
    for (const zone of [zones].flat()) this.unregisterDragZone(zone)
  }

  isDragZoneRegistered(zone: DragZone): boolean {
    return this.targetZones.includes(zone)
  }

  getTargetZones(): readonly DragZone[] {
    return this.targetZones
  }

  setAutoScrollElement(element: Element | false): void {
    this.autoScrollElement = element
  }

  addMetaProp(key: string, value: unknown): void {
    this.#metaProps ??= new Map()
    this.#metaProps.set(key, value)
  }

  /** Null as long as nothing has been added */
  getMetaProp(key: string): unknown {
    return this.#metaProps ? this.#metaProps.get(key) : null
  }

  on(eventName: string, handler: (event: Event) => void): (() => void) | undefined {
    return this.#element && on(this.#element, eventName, handler)
  }

  off(eventName: string, handler: (event: Event) => void): void {
    this.#element?.removeEventListener(eventName, handler)
  }

  handleMouseDown(press: Event): void {
    if (this.isDragging || !canDrag(press)) return
    this.manager?.handleMouseDown(press, this)
  }

  purge(): void {
    this.#autoScroll.stop()
    this.unregisterDragZones([...this.targetZones])
    this.manager = undefined
    this.el = undefined
  }

  begin({ pageX, pageY }: PagePoint): void {
    this.isDragging = true
    this.options.startDrag?.(pageX, pageY, this)
    if (this.#element) this.#element.__isDragging = true
  }

  move(event: Event): void {
    if (this.autoScrollElement && !isTouchEvent(event)) {
      this.#autoScroll.follow(this.autoScrollElement, positionOf(event))
    }
    this.options.onDrag?.(event, this)
  }

  /** Gives the status class that the ghost should have, if any. */
  passZone(step: keyof typeof zoneSteps, event: Event, zone: Zone): unknown {
    if (step !== 'over') {
      this.isEnteringZone = step === 'enter'
      this.enteredZone = this.isEnteringZone ? zone : undefined
    }
    const [question, report] = zoneSteps[step]
    if (this.options[question]?.(event, zone) === false) return undefined
    return this.options[report]?.(event, zone, this)
  }

  /** Ends what a drag has begun. */
  reset(): void {
    this.#autoScroll.stop()
    this.isDragging = false
    this.isEnteringZone = false
    this.enteredZone = undefined
  }

  drop(event: Event, lastZone: Zone): void {
    this.#autoScroll.stop()
    const { enteredZone, isEnteringZone: valid, options } = this
    if (options.onBeforeDrop?.(event) !== false) {
      options.onDrop?.(event, lastZone, this, { valid })
      if (enteredZone) {
        options.onValidDrop?.(event, enteredZone, this)
        enteredZone.options.notifyValidDrop?.(event, enteredZone, this)
      } else {
        options.onInvalidDrop?.(event, lastZone, this)
        if (lastZone) lastZone.options.notifyInvalidDrop?.(event, lastZone, this)
      }
    }
    this.isEnteringZone = false
    this.enteredZone = undefined
  }

  /** For subclasses: runs before the end of every press, whether or not it became a drag. */
  beforeEndDrag(): void {}

  end(): void {
    this.isDragging = false
    this.options.endDrag?.(this)
    const element = this.#element
    setTimeout(() => {
      if (element) element.__isDragging = false
    }, 0)
  }
}
