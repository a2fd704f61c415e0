import { noop } from 'es-toolkit'
import {
  type ComputedRef,
  type CSSProperties,
  computed,
  getCurrentInstance,
  nextTick,
  onBeforeUnmount,
  type Ref,
  reactive,
  toRaw,
  watchPostEffect,
} from 'vue'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { remind } from '#kit/core/console.ts'
import { afterResize } from './after-resize.ts'
import { afterScrolling } from './after-scrolling.ts'
import { alignInView } from './align-in-view.ts'
import type {
  AlignManager,
  AlignResult,
  AlignTarget,
  ConstrainOptions,
  Point,
} from './align-manager.ts'
import { getMountElement, type MountTarget } from './mount-element.ts'
import { inReadingDirection } from './placement.ts'

export interface AlignmentRecord {
  /** such as "tl->bl": below the target, from its left edge */
  pos?: string
  offset?: Point
  /** how it is kept in view; false leaves it where the anchors say */
  opts?: boolean | ConstrainOptions
}

/** Where a component wants its popup; a text is the position alone. */
export type Alignment = string | AlignmentRecord

export interface AlignProps {
  alignment?: Alignment
  anchor?: AlignTarget | null
  mountTo?: MountTarget
}

export interface AlignState {
  position: [x: number | undefined, y: number | undefined]
  constrainWidth: number | false
  constrainHeight: number | false
}

export interface UseAlign {
  alignStyle: ComputedRef<CSSProperties>
  result: AlignState
  mountTo: ComputedRef<HTMLElement | undefined>
  doAlign(): void
}

function getAlignProps(alignment: Alignment | undefined): Required<AlignmentRecord> {
  const {
    pos = 'tl->bl',
    offset = [0, 0],
    opts = true,
  }: AlignmentRecord = typeof alignment === 'string' ? { pos: alignment } : (alignment ?? {})
  return { pos, offset, opts }
}

/** Keeps an element placed against its anchor, as a style, whenever one of the two changes. */
export function useAlign({
  props,
  alignEl,
  onAligned = noop,
}: {
  props: Readonly<Ref<AlignProps>>
  alignEl: Readonly<Ref<HTMLElement | null | undefined>>
  onAligned?: (result: AlignResult) => void
}): UseAlign {
  const manager = installedAlignManager()
  const result = reactive<AlignState>({
    position: [undefined, undefined],
    constrainWidth: false,
    constrainHeight: false,
  })
  const mountTo = computed(() => getMountElement(props.value.mountTo))

  function doAlign(): void {
    const { alignment, anchor } = props.value
    const container = mountTo.value
    const el = alignEl.value
    if (!anchor || !container || !el) return
    if (!manager) {
      remind('AlignManager is not found, please make sure you have installed it.')
      return
    }
    const { pos, offset, opts } = getAlignProps(alignment)
    const placement = inReadingDirection({ pos, offset }, container)
    const restoreLimits = liftLimits(el, toRaw(result))
    const aligned = alignInView(manager, { el, anchor, containerEl: container }, placement, opts)
    restoreLimits()
    result.position = [aligned.x, aligned.y]
    // Where there is no room at all, a limit of 0 would hide the element.
    result.constrainWidth = aligned.constrainWidth || false
    result.constrainHeight = aligned.constrainHeight || false
    void nextTick().then(() => onAligned(aligned))
  }
  watchPostEffect(doAlign)
  onBeforeUnmount(afterResize(doAlign))
  onBeforeUnmount(afterScrolling(doAlign, () => [props.value.anchor, alignEl.value]))

  return { alignStyle: computed(() => toStyle(result)), result, mountTo, doAlign }
}

function toStyle({ position: [x, y], constrainWidth, constrainHeight }: AlignState): CSSProperties {
  return {
    ...(x !== undefined && { left: `${x}px` }),
    ...(y !== undefined && { top: `${y}px` }),
    ...(constrainWidth !== false && { maxWidth: `${constrainWidth}px` }),
    ...(constrainHeight !== false && { maxHeight: `${constrainHeight}px` }),
  }
}

/** Lifts the limits of the last placement, so that the element is measured at its own size. */
function liftLimits(
  { style }: HTMLElement,
  { constrainWidth, constrainHeight }: AlignState,
): () => void {
  const { maxWidth, maxHeight } = style
  if (constrainWidth !== false) style.maxWidth = ''
  if (constrainHeight !== false) style.maxHeight = ''
  return () => Object.assign(style, { maxWidth, maxHeight })
}

/** Read from the app: a page without the manager is told so in debug mode only. */
function installedAlignManager(): AlignManager | undefined {
  const instance = getCurrentInstance()
  return instance ? getAppProperties({ $: instance }).$alignManager : undefined
}
