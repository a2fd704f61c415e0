import { remind } from '#kit/core/console.ts'
import { makeManager, makeSymbol, notInstalled } from '#kit/core/manager.ts'
import { makePlugin } from '#kit/core/plugin.ts'
import { type AlignOptions, type AlignResult, align, type ConstrainOptions } from './align.ts'
import {
  type AlignTarget,
  fillRect,
  isPoint,
  type Point,
  placeOf,
  viewportRect,
} from './align-target.ts'
import { anchorPoint, getArrowPlacement } from './anchors.ts'
import { getScroll, originOf } from './container-view.ts'

// What callers of the manager give and get
export type { AlignOptions, AlignResult, ConstrainOptions } from './align.ts'
export { type AlignTarget, fillRect, type Point, type RectLike } from './align-target.ts'

interface Margins {
  left?: number
  top?: number
  right?: number
  bottom?: number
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

  /** `options` holds all settings, or is the offset alone: then the other settings follow it one by one. */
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
   * Where an anchor such as "tl" lies, counted from the object's own left top. With an empty name, the place
   * of a point or rectangle, counted from the container's content.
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
   * Keeps an element's place in the viewport inside a container that begins at the viewport's left top. How
   * far the element itself is scrolled moves the limits. An element that is too large ends at the right edge
   * and begins at the top one. False if it can stay where it is.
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

export const alignSymbol = makeSymbol<AlignManager>('alignManager')

export let useAlignManager = notInstalled<AlignManager>('AlignManagerPlugin')

export const AlignManagerPlugin = makePlugin({}, app => {
  useAlignManager = makeManager(app, '$alignManager', new AlignManager(), alignSymbol)
})

declare module 'vue' {
  interface ComponentCustomProperties {
    $alignManager?: AlignManager
  }
}
