/*
 * Draws, where it stands, what portals have sent to its name through the shared wormhole. The
 * wormhole's record is reactive, so a portal that opens, updates or closes makes the computed list
 * change and the target draw again. The content functions run inside this component's render,
 * which therefore also follows the state they read.
 */
import {
  computed,
  defineComponent,
  type PropType,
  type StyleValue,
  shallowReactive,
  type VNode,
  watch,
} from 'vue'
import type { MountTarget } from '../align/mount-element.ts'
import { type ClassValue, type PortalTargetData, useTargetContent } from './target-content.tsx'
import { useWormhole } from './wormhole.ts'

/** Draws what portals send to its name; its own default slot while there is nothing. */
export const PortalTarget = defineComponent({
  name: 'PortalTarget',
  inheritAttrs: false,
  props: {
    /** Takes the content of all sources, not only of the last one. */
    multiple: Boolean,
    name: { type: String, required: true },
    slotProps: { type: Object, default: () => ({}) },
    mountTo: [Object, String, Function] as PropType<MountTarget>,
    acquireZIndex: Boolean,
    customClass: {
      type: [String, Object, Array] as PropType<ClassValue>,
      default: () => [],
    },
    customStyle: {
      type: [String, Object, Array] as PropType<StyleValue>,
      default: () => [],
    },
  },
  emits: ['change', 'aligned'],
  setup(props, { slots, emit, expose }) {
    const wormhole = useWormhole()
    // Spread after the props below, so what is set through `updateData` wins over a property of
    // the same name.
    const data = shallowReactive<PortalTargetData>({})
    const { render, doAlign } = useTargetContent({
      props: computed(() => ({ ...props, ...data })),
      onAligned: result => emit('aligned', result),
    })
    expose({
      doAlign,
      updateData: (changes: Partial<PortalTargetData>) => Object.assign(data, changes),
    })

    const transports = computed(() => wormhole.getContentForTarget(props.name, props.multiple))
    // A plain variable that each render fills. The watcher reads it after the flush, when the
    // render has already run; an earlier flush would report the content before the change.
    let content: VNode[] = []
    watch(
      [transports, () => props.slotProps],
      () => {
        // Names all senders, also those whose content is not drawn because `multiple` is off.
        const sources = Object.keys(wormhole.transports[props.name] ?? {})
        emit('change', { hasContent: content.length > 0, sources })
      },
      { flush: 'post' },
    )

    return () => {
      content = transports.value.flatMap(transport => transport.content(props.slotProps))
      return content.length > 0 ? render(() => content) : slots.default?.()
    }
  },
})
