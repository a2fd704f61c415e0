import { defineComponent, markRaw, type PropType, type Raw } from 'vue'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { getScrollContainer } from '#kit/core/dom/scrolling.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { ensureOnlyChild } from '#kit/core/render/with-wrap.ts'
import { DragDropTarget, type DragSourceOptions } from './drag-drop-target.ts'
import type { DragZone, Payload } from './drag-zone.ts'
import { emitSteps } from './emit-steps.ts'

/** A zone, or the component that holds one */
type ZoneHolder = DragZone | { getDragZone(): DragZone | undefined }

const events = {
  onBeforeDrag: 'before-drag',
  startDrag: 'start-drag',
  onDrag: 'drag',
  onBeforeDragEnter: 'before-drag-enter',
  onDragEnter: 'drag-enter',
  onBeforeDragOver: 'before-drag-over',
  onDragOver: 'drag-over',
  onBeforeDragOut: 'before-drag-out',
  onDragOut: 'drag-out',
  onBeforeDrop: 'before-drop',
  onDrop: 'drop',
  onValidDrop: 'valid-drop',
  onInvalidDrop: 'invalid-drop',
  endDrag: 'end-drag',
} as const

/**
 * The id of all drag targets that are given none. Drop areas share another one, so such a target lands only
 * in the area that `getDragZone` gives.
 */
const sharedId = `dragging-${uuid()}`

/** Lets its only child be dragged. */
export const DragTarget = defineComponent({
  name: 'DragTarget',
  props: {
    payload: { type: Object as PropType<Payload>, default: () => ({}) },
    /** Over the options that the component sets itself */
    dragProps: { type: Object as PropType<DragSourceOptions>, default: () => ({}) },
    draggingId: { type: String, default: sharedId },
    getDragZone: {
      type: Function as PropType<() => ZoneHolder | undefined>,
      default: undefined,
    },
    /** Scrolls while the pointer is beyond its edges. True: the nearest element around that scrolls */
    autoScrollElement: {
      type: [Boolean, Object] as PropType<boolean | Element>,
      default: false,
    },
  },
  emits: eventNames(...Object.values(events)),
  data: () => ({ source: undefined as Raw<DragDropTarget> | undefined }),
  watch: {
    payload(payload: Payload) {
      if (this.source) this.source.payload = payload
    },
  },
  mounted() {
    this.createDDTarget()
    this.autoRegisterDragZone()
    this.autoRegisterScrollElement()
  },
  updated() {
    // The child may have another element than before.
    if (this.source && this.source.el !== this.$el) this.source.el = this.$el
  },
  beforeUnmount() {
    this.removeDDTarget()
  },
  methods: {
    getDragTarget(): DragDropTarget | undefined {
      return this.source
    },
    createDDTarget(): void {
      const options: DragSourceOptions = {
        ...emitSteps(this, events),
        ghostCls: 'v-dd-target',
        draggingId: this.draggingId,
        // Unless the owner draws the ghost
        ...(!('renderGhost' in this.dragProps || 'getTargetContent' in this.dragProps) && {
          getTargetEl: () => copyOf(this.$el),
        }),
      }
      const merged = deepMerge(options, this.dragProps)
      const source = new DragDropTarget(this.$el, merged, this.payload)
      getAppProperties(this).$ddm?.registerDragTarget(source)
      this.source = markRaw(source)
    },
    autoRegisterDragZone(): void {
      const zone = this.getDragZone?.()
      if (zone) this.registerDragZone(zone)
    },
    registerDragZone(holder: ZoneHolder): void {
      const zone = 'getDragZone' in holder ? holder.getDragZone() : holder
      if (zone) this.source?.registerDragZone(zone)
    },
    autoRegisterScrollElement(): void {
      const element = this.autoScrollElement
      if (element) this.setAutoScrollElement(element === true ? this.nearestScroller() : element)
    },
    nearestScroller(): Element | false {
      return getScrollContainer(this.$el) ?? false
    },
    setAutoScrollElement(element: Element | false): void {
      this.source?.setAutoScrollElement(element)
    },
    removeDDTarget(): void {
      this.source?.purge()
      this.source = undefined
    },
  },
  render() {
    return ensureOnlyChild(this.$slots.default?.())
  },
})

function copyOf(element: HTMLElement): Node {
  const copy = element.cloneNode(true) as HTMLElement
  // A radio button that is on would turn off the one that it was copied from.
  for (const input of copy.querySelectorAll('input')) input.removeAttribute('name')
  return copy
}
