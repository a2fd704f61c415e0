import type { Size } from '#common/size.ts'
import { isDebug, remind } from '#kit/core/console.ts'
import {
  type AlignTarget,
  type FilledRect,
  fillRect,
  type Point,
  viewportRect,
} from './align-target.ts'
import {
  type Anchors,
  anchorPoint,
  formatAnchors,
  getArrowPlacement,
  isBesideTarget,
  parseAnchors,
  toOtherSide,
} from './anchors.ts'
import { getScroll, getView, originOf } from './container-view.ts'
import { getOffsetParent, isHTMLElement } from './offset-parent.ts'
import { type AxisView, type RepairStrategy, repairAxis } from './repair.ts'

export interface ConstrainOptions {
  /** px kept free at the left and right edges of the container */
  pushXOffset?: number
  /** px kept free at its top and bottom edges */
  pushYOffset?: number
  constrainWidth?: boolean
  constrainHeight?: boolean
  constrainMinWidth?: number
  constrainMinHeight?: number
}

export interface AlignOptions {
  offset?: Point
  /** false: stay where the anchors say, even out of view */
  constrain?: boolean | ConstrainOptions
  /** changes nothing; false is reported in debug mode */
  absoluteMode?: boolean
  /** the result counts from this element's content and stays in its visible part; the body by default */
  containerEl?: HTMLElement | null
}

export interface AlignResult {
  /** px in the container, as `left` and `top` take them */
  readonly x: number
  readonly y: number
  /** the anchors after a flip to the target's other side */
  readonly anchor: string
  readonly arrowPlacement: string
  /** set when the element has to shrink to this many px */
  readonly constrainWidth?: number
  readonly constrainHeight?: number
}

const defaultConstrain = {
  pushXOffset: 0,
  pushYOffset: 0,
  constrainWidth: false,
  constrainHeight: false,
  constrainMinWidth: 0,
  constrainMinHeight: 0,
}

/** Where a floating element goes so that its anchor lies on that of the target, and it can be seen. */
export function align(
  el: AlignTarget,
  target: AlignTarget,
  anchorSpec: string,
  { offset = [0, 0], constrain = true, absoluteMode = true, containerEl }: AlignOptions,
): AlignResult {
  const anchors = parseAnchors(anchorSpec)
  const container = containerEl ?? document.body
  // While the head of a page is read, there is no body.
  if (!container) throw new Error('containerEl should not be null')
  remindOfRisks(el, target, container, absoluteMode)

  // All measures are taken before anything is worked out: no layout is forced in between.
  const view = getView(container)
  const [originX, originY] = originOf(container)
  const [scrollLeft, scrollTop] = getScroll(container)
  const elRect = fillRect(viewportRect(el))
  const targetRect = fillRect(viewportRect(target))
  const [elX, elY] = anchorPoint(anchors.element, elRect)
  // Without a point of its own, the target is the place at its left top.
  const [targetX, targetY] = anchors.target ? anchorPoint(anchors.target, targetRect) : [0, 0]

  const x = targetX - elX + offset[0] + targetRect.left + scrollLeft - originX
  const y = targetY - elY + offset[1] + targetRect.top + scrollTop - originY
  if (constrain === false) return result(x, y, anchors)
  const room = { ...defaultConstrain, ...(constrain === true ? undefined : constrain) }
  return keepInView({ x, y, anchors, offset }, elRect, targetRect, view, room)
}

interface WantedPlace {
  readonly x: number
  readonly y: number
  readonly anchors: Anchors
  readonly offset: Point
}

/** Pushes, flips or shrinks what would reach beyond the view. */
function keepInView(
  { x, y, anchors, offset }: WantedPlace,
  el: Size,
  target: FilledRect,
  view: { readonly x: AxisView; readonly y: AxisView },
  room: Required<ConstrainOptions>,
): AlignResult {
  const horizontal = repairAxis(
    strategies(isBesideTarget(anchors, 'horizontal'), room.constrainWidth),
    view.x,
    {
      pos: x,
      size: el.width,
      offset: offset[0],
      pushOffset: room.pushXOffset,
      minSize: room.constrainMinWidth,
    },
    { begin: target.left, end: target.right },
  )
  const vertical = repairAxis(
    strategies(isBesideTarget(anchors, 'vertical'), room.constrainHeight),
    view.y,
    {
      pos: y,
      size: el.height,
      offset: offset[1],
      pushOffset: room.pushYOffset,
      minSize: room.constrainMinHeight,
    },
    { begin: target.top, end: target.bottom },
  )

  let repaired = anchors
  if (horizontal.swapped) repaired = toOtherSide(repaired, 'horizontal')
  if (vertical.swapped) repaired = toOtherSide(repaired, 'vertical')
  return {
    ...result(horizontal.pos, vertical.pos, repaired),
    ...(horizontal.constrainedSize !== undefined && { constrainWidth: horizontal.constrainedSize }),
    ...(vertical.constrainedSize !== undefined && { constrainHeight: vertical.constrainedSize }),
  }
}

function result(x: number, y: number, anchors: Anchors): AlignResult {
  const anchor = formatAnchors(anchors)
  return { x, y, anchor, arrowPlacement: getArrowPlacement(anchor) }
}

/** An element beside its target can flip to the other side; any other one can only be pushed. */
function strategies(isBeside: boolean, mayShrink: boolean): RepairStrategy[] {
  const move = isBeside ? 'swap' : 'shift'
  return mayShrink ? [move, 'constrain-size'] : [move]
}

function remindOfRisks(
  el: AlignTarget,
  target: AlignTarget,
  container: HTMLElement,
  absoluteMode: boolean,
): void {
  if (!isDebug()) return
  if (isHTMLElement(el) && isHTMLElement(target)) {
    const offsetParent = getOffsetParent(el)
    // A body that isn't positioned leaves its place to the window, which is the same place.
    const isPage = offsetParent === window && container === document.body
    if (offsetParent !== container && !isPage) {
      remind(
        '[AlignManager] if offsetParent of el is not equal to containerEl, it will cause align wrong position.',
        undefined,
        'el',
        el,
        'offsetParent:',
        offsetParent,
        'containerEl:',
        container,
      )
    }
    if (!container.contains(target)) {
      remind(
        '[AlignManager] targetEl should be in containerEl, or it will cause align wrong position.',
      )
    }
  }
  if (!absoluteMode) {
    remind(
      '[AlignManager] absoluteMode is false, it weird in some cases, and it will be deprecated in the future',
    )
  }
}
