/** Viewport pixels. */
export interface Rect {
  readonly top: number
  readonly left: number
  readonly right: number
  readonly bottom: number
}

const windowWidth = () => window.innerWidth || document.documentElement.clientWidth

/*
 * Apps know the next three by these names, which say the reverse: "page" is the window here, and
 * "viewport" the page's body.
 */

/** px: the height of the window, however high the page in it is */
export function getPageHeight(): number {
  return window.innerHeight || document.documentElement.clientHeight
}

/** px: the width of the page's body */
export function getViewportWidth(): number {
  return document.body.clientWidth
}

/** px: the height of the page's body, which may be more than the window's */
export function getViewportHeight(): number {
  return document.body.clientHeight
}

export function alignElWithMouse(
  element: HTMLElement,
  x: number,
  y: number,
  { offsetX = 0, offsetY = 0 }: { offsetX?: number; offsetY?: number } = {},
): void {
  element.style.left = `${x + offsetX}px`
  element.style.top = `${y + offsetY}px`
}

/** Touching edges overlap. */
export function intersects(first: Element, second: Element): boolean {
  const a = first.getBoundingClientRect()
  const b = second.getBoundingClientRect()
  return a.left <= b.right && b.left <= a.right && a.top <= b.bottom && b.top <= a.bottom
}

/** Edges are inside. */
export function intersectWithPoint(area: Element | Rect, x: number, y: number): boolean {
  const rect = area instanceof Element ? area.getBoundingClientRect() : area
  return x >= rect.left && x <= rect.right && y >= rect.top && y <= rect.bottom
}

/** Strictly inside: no edge may touch. */
export function isRectInRect(inner: Rect, outer: Rect): boolean {
  return (
    inner.top > outer.top &&
    inner.left > outer.left &&
    inner.right < outer.right &&
    inner.bottom < outer.bottom
  )
}

export function isRectOverTop(rect: Rect): boolean {
  return rect.top < 0
}

export function isRectOverBottom(rect: Rect): boolean {
  return rect.bottom > getPageHeight()
}

export function isRectOverLeft(rect: Rect): boolean {
  return rect.left < 0
}

export function isRectOverRight(rect: Rect): boolean {
  return rect.right > windowWidth()
}

export function isElementOutOfBoundary(element: Element): boolean {
  const rect = element.getBoundingClientRect()
  return (
    isRectOverTop(rect) || isRectOverBottom(rect) || isRectOverLeft(rect) || isRectOverRight(rect)
  )
}

export function isOutofWindow([x, y]: readonly [x: number, y: number]): boolean {
  return x < 0 || y < 0 || x > windowWidth() || y > getPageHeight()
}
