import {
  computed,
  defineComponent,
  type ExtractPropTypes,
  onBeforeUnmount,
  onMounted,
  onUpdated,
  type PropType,
  type SetupContext,
  type ShallowRef,
  type StyleValue,
  shallowRef,
  Teleport,
  type VNode,
  watch,
} from 'vue'
import type { AlignTarget } from '../align/align-manager.ts'
import type { MountTarget } from '../align/mount-element.ts'
import type { Alignment } from '../align/use-align.ts'
import { type ClassValue, type PortalTargetData, useTargetContent } from './target-content.tsx'
import { useWormhole } from './wormhole.ts'

/** Begins far from the small numbers that apps may choose as names themselves. */
let lastName = 1_000_000

/**
 * A name that no other portal has. These count up: a target takes whole numbers by their size, and the
 * portal made last is to be the last.
 */
export function freshName(): string {
  lastName += 1
  return String(lastName)
}

const portalProps = {
  /** Draws the content in place. */
  disabled: Boolean,
  name: { type: String, default: freshName },
  /** Place among the portals whose content the same target draws; lower ones come first. */
  order: { type: Number, default: 0 },
  slotProps: { type: Object, default: () => ({}) },
  /** The portal target that receives the content, unless `mountTo` is given. */
  to: { type: String, default: freshName },
  mountTo: [Object, String, Function] as PropType<MountTarget>,
  alignment: [String, Object] as PropType<Alignment>,
  anchor: Object as PropType<AlignTarget | null>,
  acquireZIndex: Boolean,
  targetClass: [String, Object, Array] as PropType<ClassValue>,
  targetStyle: [String, Object, Array] as PropType<StyleValue>,
}

type PortalProps = Readonly<ExtractPropTypes<typeof portalProps>>
type Slots = SetupContext['slots']

/**
 * Draws its content elsewhere in the page: in the element `mountTo`, placed against `anchor`, or
 * wherever the portal target named `to` stands. Which of the two is settled when it is created.
 */
export const Portal = defineComponent({
  name: 'Portal',
  inheritAttrs: false,
  props: portalProps,
  emits: ['aligned'],
  setup(props, { slots, emit, expose }) {
    const inPlace = () => slots.default?.(props.slotProps)

    if (!props.mountTo) {
      expose(usePortal(props, slots))
      return () => (props.disabled ? inPlace() : undefined)
    }

    const { render, doAlign, mountTo } = useTargetContent({
      props: computed(() => ({ ...getPortalTargetProps(props), ...getPortalTargetData(props) })),
      onAligned: result => emit('aligned', result),
    })
    expose({ doAlign })
    return () => {
      if (!slots.default) return undefined
      if (props.disabled) return inPlace()
      return mountTo.value && <Teleport to={mountTo.value}>{render(inPlace)}</Teleport>
    }
  },
})

/**
 * Keeps the content registered with its target. Callers expect the two references of every portal;
 * they stay empty where the target draws and places the content.
 */
function usePortal(
  props: PortalProps,
  slots: Slots,
): { portalTarget: ShallowRef<undefined>; doAlign: ShallowRef<undefined> } {
  const wormhole = useWormhole()

  function send(): void {
    const content = slots.default as ((slotProps: object) => VNode[]) | undefined
    if (content) wormhole.open({ to: props.to, from: props.name, order: props.order, content })
    else stopSending()
  }
  function stopSending(): void {
    wormhole.close({ to: props.to, from: props.name })
  }

  onMounted(() => {
    if (!props.disabled) send()
  })
  onUpdated(() => (props.disabled ? stopSending() : send()))
  onBeforeUnmount(stopSending)
  watch(
    () => ({ to: props.to, from: props.name }),
    (_way, oldWay) => {
      wormhole.close(oldWay)
      if (!props.disabled) send()
    },
  )
  watch(() => props.mountTo, mountPortalTarget)

  return { portalTarget: shallowRef(), doAlign: shallowRef() }
}

/** A portal that sends its content to a target can't start to draw it itself. */
function mountPortalTarget(): never {
  throw new Error("mounting a portal target is only for the framework's older major version")
}

function getPortalTargetProps({ to, acquireZIndex, mountTo }: PortalProps) {
  return { name: to, acquireZIndex, mountTo }
}

function getPortalTargetData(props: PortalProps): PortalTargetData {
  const { targetStyle, targetClass, anchor, alignment } = props
  return { innerStyle: targetStyle, innerClass: targetClass, anchor, alignment }
}
