import type { Size } from '#common/size.ts'

/**
 * The room for windows in their container. On the page itself they have all of it, however little
 * else stands there; the same goes for an element that only holds windows and so has no size.
 */
export function roomOf(container: HTMLElement): Size {
  const { clientWidth, clientHeight } = container
  const isPage = container === document.body || clientWidth === 0 || clientHeight === 0
  const page = document.documentElement
  return isPage
    ? { width: page.clientWidth, height: page.clientHeight }
    : { width: clientWidth, height: clientHeight }
}
