import type { Size } from '#common/size.ts'
import { consoleError, isDebug, remind } from '#kit/core/console.ts'
import { makeManager, makeSymbol } from '#kit/core/manager.ts'
import { makePlugin } from '#kit/core/plugin.ts'
import {
  type Anchors,
  anchorPoint,
  formatAnchors,
  getArrowPlacement,
  parseAnchors,
  swapLetters,
} from './anchors.ts'
import { getScroll, getView, originOf } from './container-view.ts'
import { getOffsetParent, isHTMLElement } from './offset-parent.ts'
import { type AxisView, type RepairStrategy, repairAxis } from './repair.ts'

export type Point = readonly [x: number, y: number]

/** A place in the viewport: a DOM rectangle, or a point with no width and height. */
export interface RectLike {
  readonly left: number
  readonly top: number
  readonly width?: number
  readonly height?: number
}

export type AlignTarget = HTMLElement | RectLike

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

interface Margins {
  left?: number
  top?: number
  right?: number
  bottom?: number
}

const defaultConstrain = {
  pushXOffset: 0,
  pushYOffset: 0,
  constrainWidth: false,
  constrainHeight: false,
  constrainMinWidth: 0,
  constrainMinHeight: 0,
}

/** Places floating elements against their targets. Keeps nothing: each answer is measured afresh. */
export class AlignManager {
  constructor() {
    if (typeof window === 'undefined') return
    const roots = [document.documentElement, document.body]
    if (roots.every(root => getComputedStyle(root).overflow !== 'hidden')) {
      remind('html or body should have overflow hidden, or it will make alignment offset glitch.')
    }
  }

  getAlignToXYv2(
    el: AlignTarget,
    target: AlignTarget,
    anchorSpec: string,
    options: AlignOptions | Point = {},
    constrain = true,
    absoluteMode = true,
    containerEl?: HTMLElement | null,
    constrainOptions?: ConstrainOptions,
  ): AlignResult {
    if (!isPoint(options)) return align(el, target, anchorSpec, options)
    return align(el, target, anchorSpec, {
      offset: options,
      constrain: constrain && { ...constrainOptions },
      absoluteMode,
      containerEl,
    })
  }

  getAlignToXY(
    el: AlignTarget,
    target: AlignTarget,
    anchorSpec: string,
    offset: Point = [0, 0],
    constrain = true,
    absoluteMode = true,
    containerEl?: HTMLElement | null,
    constrainOptions?: ConstrainOptions,
  ): [x: number, y: number] {
    const { x, y } = this.getAlignToXYv2(
      el,
      target,
      anchorSpec,
      offset,
      constrain,
      absoluteMode,
      containerEl,
      constrainOptions,
    )
    return [x, y]
  }

  /**
   * Where an anchor such as "tl" lies, counted from the object's own left top. Without a name it is the place itself of a
   * point or rectangle, counted from the container's content.
   */
  getAnchorXY(
    object: AlignTarget | Point,
    anchorName: string,
    container: HTMLElement,
  ): [x: number, y: number] {
    const place = anchorName === '' ? placeOf(object) : undefined
    if (place) {
      const [scrollLeft, scrollTop] = this.getScroll(container)
      return [place[0] + scrollLeft, place[1] + scrollTop]
    }
    return anchorPoint(anchorName, fillRect(viewportRect(object)))
  }

  /** The target's left top, counted from the container's content */
  getXY(target: unknown, container: HTMLElement): [x: number, y: number] {
    const { left, top } = viewportRect(target)
    const [originX, originY] = originOf(container)
    const [scrollLeft, scrollTop] = this.getScroll(container)
    return [left + scrollLeft - originX, top + scrollTop - originY]
  }

  getScroll(container: HTMLElement): [left: number, top: number] {
    return getScroll(container)
  }

  getArrowPlacement(anchorSpec: string): string {
    return getArrowPlacement(anchorSpec)
  }

  /**
   * Keeps an element's place in the viewport inside a container that begins at the viewport's left top; how
   * far the element itself is scrolled moves the limits. False: it needs no change. What is too large ends at
   * the right edge and begins at the top one.
   */
  getConstrainToXY(
    container: HTMLElement | null | undefined,
    el: HTMLElement | null | undefined,
    { left = 0, top = 0, right = 0, bottom = 0 }: Margins = {},
  ): [x: number, y: number] | false {
    if (!container || !el) return false
    const isPage = container === document.documentElement || container === document.body
    const { clientWidth, clientHeight } = isPage ? document.body : container
    if (clientWidth === 0 || clientHeight === 0) return false

    const leftEdge = left + el.scrollLeft
    const topEdge = top + el.scrollTop
    const rightEdge = leftEdge + clientWidth - right
    const bottomEdge = topEdge + clientHeight - bottom
    const place = el.getBoundingClientRect()
    let { x, y } = place
    if (x < leftEdge) x = leftEdge
    if (y + el.offsetHeight > bottomEdge) y = bottomEdge - el.offsetHeight
    if (x + el.offsetWidth > rightEdge) x = rightEdge - el.offsetWidth
    if (y < topEdge) y = topEdge
    return x === place.x && y === place.y ? false : [x, y]
  }
}

function align(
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
    strategies(anchors, 1, 'lr', room.constrainWidth),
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
    strategies(anchors, 0, 'tb', room.constrainHeight),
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
  if (horizontal.swapped) repaired = swapLetters(repaired, 1)
  if (vertical.swapped) repaired = swapLetters(repaired, 0)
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
function strategies(
  { element, target }: Anchors,
  slot: 0 | 1,
  sides: 'lr' | 'tb',
  shrink: boolean,
): RepairStrategy[] {
  const facing = element.charAt(slot) + target.charAt(slot)
  const beside = facing === sides || facing === sides.charAt(1) + sides.charAt(0)
  return [beside ? 'swap' : 'shift', ...(shrink ? (['constrain-size'] as const) : [])]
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

/** A rectangle with its right and bottom edges; a place without a size is a point. */
type FilledRect = Required<RectLike> & { readonly right: number; readonly bottom: number }

export function fillRect({ left, top, width = 0, height = 0 }: RectLike): FilledRect {
  return { left, top, width, height, right: left + width, bottom: top + height }
}

function viewportRect(target: unknown): RectLike {
  if (target instanceof Element) return target.getBoundingClientRect()
  return isRectLike(target) ? target : { left: 0, top: 0 }
}

function placeOf(object: AlignTarget | Point): Point | undefined {
  if (isPoint(object)) return object
  return isRectLike(object) ? [object.left, object.top] : undefined
}

function isPoint(x: unknown): x is Point {
  return Array.isArray(x)
}

function isRectLike(x: unknown): x is RectLike {
  if (typeof x !== 'object' || x === null || !('left' in x) || !('top' in x)) return false
  return typeof x.left === 'number' && typeof x.top === 'number'
}

export const alignSymbol = makeSymbol<AlignManager>('alignManager')

export let useAlignManager = (): AlignManager | undefined => {
  consoleError('you are not install AlignManagerPlugin yet, please install it first')
  return undefined
}

export const AlignManagerPlugin = makePlugin({}, app => {
  useAlignManager = makeManager(app, '$alignManager', new AlignManager(), alignSymbol)
})

declare module 'vue' {
  interface ComponentCustomProperties {
    $alignManager?: AlignManager
  }
}
