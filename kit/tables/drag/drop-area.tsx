import { defineComponent, markRaw, type PropType, type Raw } from 'vue'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { ensureOnlyChild } from '#kit/core/render/with-wrap.ts'
import { DragZone, type DragZoneOptions, type Payload } from './drag-zone.ts'
import { emitSteps } from './emit-steps.ts'

const events = {
  notifyEnter: 'enter',
  notifyOver: 'over',
  notifyOut: 'out',
  notifyDrop: 'drop',
  notifyValidDrop: 'valid-drop',
  notifyInvalidDrop: 'invalid-drop',
} as const

/**
 * The id of all drop areas that are given none. Drag targets share another one: to land here, a target must
 * name this area (`getDragZone`), or both must be given the same `draggingId`.
 */
const sharedId = `dragging-${uuid()}`

/** Lets things be dropped on its only child. */
export const DropArea = defineComponent({
  name: 'DragZone',
  props: {
    payload: { type: Object as PropType<Payload>, default: () => ({}) },
    /** Over the options that the component sets itself */
    dragProps: { type: Object as PropType<DragZoneOptions>, default: () => ({}) },
    draggingId: { type: String, default: sharedId },
  },
  emits: eventNames(...Object.values(events)),
  data: () => ({
    zone: undefined as Raw<DragZone> | undefined,
    unregister: undefined as (() => void) | undefined,
  }),
  watch: {
    payload(payload: Payload) {
      if (this.zone) this.zone.payload = payload
    },
  },
  mounted() {
    const options = { ...emitSteps(this, events), draggingId: this.draggingId }
    this.zone = markRaw(new DragZone(this.$el, deepMerge(options, this.dragProps), this.payload))
    this.unregister = getAppProperties(this).$ddm?.registerDragZone(this.zone)
  },
  updated() {
    // The child may have another element than before.
    if (this.zone) this.zone.el = this.$el
  },
  beforeUnmount() {
    this.unregister?.()
    this.zone = undefined
  },
  methods: {
    getDragZone(): DragZone | undefined {
      return this.zone
    },
  },
  render() {
    return ensureOnlyChild(this.$slots.default?.())
  },
})
