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
import { noop } from '#kit/core/values.ts'
import { afterResize } from './after-resize.ts'
import { afterScrolling } from './after-scrolling.ts'
import type {
  AlignManager,
  AlignResult,
  AlignTarget,
  ConstrainOptions,
  Point,
} from './align-manager.ts'
import { formatAnchors, isBesideTarget, parseAnchors, toOtherSide } from './anchors.ts'
import { getView } from './container-view.ts'
import { getMountElement, type MountTarget } from './mount-element.ts'
import { inReadingDirection, type Placement } from './placement.ts'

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

/** px, about three rows: a list that may shrink stays on its side as long as this much of it shows. */
const readableHeight = 100

/**
 * Places the element as wished. Where it is too tall for that, it would cover its anchor or end out of
 * reach: then it goes to the side of the anchor with more room, and shrinks to fit.
 */
function alignInView(
  manager: AlignManager,
  { el, anchor, containerEl }: { el: HTMLElement; anchor: AlignTarget; containerEl: HTMLElement },
  wish: Placement,
  constrain: boolean | ConstrainOptions,
): AlignResult {
  const alignAt = ({ pos, offset }: Placement, options: boolean | ConstrainOptions) =>
    manager.getAlignToXYv2(el, anchor, pos, { offset, containerEl, constrain: options })
  const aligned = alignAt(wish, constrain)
  if (constrain === false) return aligned

  const { scrollBeginPoint: viewTop, size: viewBottom } = getView(containerEl).y
  const { height } = el.getBoundingClientRect()
  const shownHeight = ({ y, constrainHeight = height }: AlignResult) =>
    Math.min(y + constrainHeight, viewBottom) - Math.max(y, viewTop)
  const mayShrink = aligned.constrainHeight !== undefined
  const enough = mayShrink ? Math.min(height, readableHeight) : height
  // Elements end between two pixels, which cuts off nothing.
  if (shownHeight(aligned) > enough - 1) return aligned

  const shrinking = { ...(constrain === true ? undefined : constrain), constrainHeight: true }
  const shrunk = alignAt(wish, shrinking)
  const otherSide = flipVertically(wish)
  const turned = otherSide && alignAt(otherSide, shrinking)
  return turned && shownHeight(turned) > shownHeight(shrunk) ? turned : shrunk
}

/** Above the target instead of below it, or the other way round; none for what stands beside it. */
function flipVertically({ pos, offset }: Placement): Placement | undefined {
  const anchors = parseAnchors(pos)
  if (!isBesideTarget(anchors, 'vertical')) return undefined
  return { pos: formatAnchors(toOtherSide(anchors, 'vertical')), offset: [offset[0], -offset[1]] }
}
