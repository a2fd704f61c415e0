/*
 * Measures a container for alignment: the viewport point its content counts from, its scroll, and
 * the part of each axis that can be seen. For containers other than the body, getView combines
 * these, turning viewport edges into content coordinates by subtracting the origin and adding the
 * scroll. Nothing is stored, so results hold only until the next scroll or layout change.
 */
import { isDebug, remind } from '#kit/core/console.ts'
import type { AxisView } from './repair.ts'
import { getVisiblePart } from './visible-part.ts'

export interface ContainerBox {
  readonly containerWidth: number
  readonly containerHeight: number
  readonly containerTop: number
  readonly containerLeft: number
}

export function getContainerBox(container: HTMLElement): ContainerBox {
  if (container === document.body) {
    return {
      containerWidth: container.clientWidth,
      containerHeight: container.clientHeight,
      containerTop: 0,
      containerLeft: 0,
    }
  }
  remindOfStaticContainer(container)
  const { width, height, top, left } = container.getBoundingClientRect()
  return { containerWidth: width, containerHeight: height, containerTop: top, containerLeft: left }
}

function remindOfStaticContainer(container: HTMLElement): void {
  if (!isDebug() || getComputedStyle(container).position !== 'static') return
  remind(
    '[AlignManager] if container box did not generate containing block due to position is static, it will caused align wrong position',
  )
}

/**
 * What can be seen of the container, in the coordinates of what is placed in it: no more than the
 * scrollers around it and the window show.
 */
export function getView(container: HTMLElement): { readonly x: AxisView; readonly y: AxisView } {
  const [scrollLeft, scrollTop] = getScroll(container)
  if (container === document.body) {
    const { containerWidth, containerHeight } = getContainerBox(container)
    return {
      x: { scrollBeginPoint: scrollLeft, size: scrollLeft + containerWidth, beginPoint: 0 },
      y: { scrollBeginPoint: scrollTop, size: scrollTop + containerHeight, beginPoint: 0 },
    }
  }
  remindOfStaticContainer(container)
  const [originX, originY] = originOf(container)
  const { left, top, right, bottom } = getVisiblePart(container)
  // With origin 100, scroll 50 and a visible part from 120 to 400, the axis runs from 70 to 350 in
  // the content, and beginPoint stays 120. So `size` is an end position, not a length.
  const axis = (begin: number, end: number, origin: number, scroll: number): AxisView => ({
    scrollBeginPoint: begin - origin + scroll,
    size: end - origin + scroll,
    beginPoint: begin,
  })
  return {
    x: axis(left, right, originX, scrollLeft),
    y: axis(top, bottom, originY, scrollTop),
  }
}

/** Where `left` and `top` of an element inside the container count from, in the viewport. */
export function originOf(container: HTMLElement): [x: number, y: number] {
  // Offsets of positioned children count from inside the border, so its width is added to the
  // corner of the border box.
  const { left, top } = container.getBoundingClientRect()
  return [left + container.clientLeft, top + container.clientTop]
}

export function getScroll(container: HTMLElement): [left: number, top: number] {
  if (container !== document.documentElement && container !== document.body) {
    return [container.scrollLeft, container.scrollTop]
  }
  // The page and the body share one scroll. A window offset of 0 falls through to the body's own,
  // which is set when the body scrolls instead of the window.
  return [
    window.pageXOffset || document.body.scrollLeft,
    window.pageYOffset || document.body.scrollTop,
  ]
}
