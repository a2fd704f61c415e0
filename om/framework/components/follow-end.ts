/** Larger than any content, and still a position that every browser takes. */
export const veryEnd = 1_000_000_000

export function isAtEnd(el: HTMLElement): boolean {
  // Positions may have fractions, heights are whole.
  return el.scrollTop + el.clientHeight >= el.scrollHeight - 1
}

/**
 * Keeps an element that stands at its end there while its content grows, as files do that are still being
 * drawn. Over when `following` is aborted, which the reader does by scrolling back or taking hold of something.
 */
export function followEnd(el: HTMLElement, following: AbortController): void {
  const { signal } = following
  const end = () => following.abort()
  let keptTop = el.scrollTop
  const growth = new ResizeObserver(() => {
    el.scrollTo({ top: veryEnd, behavior: 'instant' })
    keptTop = el.scrollTop
  })
  const content = findContent(el)
  if (content) growth.observe(content)
  signal.addEventListener('abort', () => growth.disconnect())

  // Only readers scroll back: content that grows leaves `scrollTop` as it was.
  const onScroll = () => el.scrollTop < keptTop && !isAtEnd(el) && end()
  el.addEventListener('scroll', onScroll, { passive: true, signal })
  el.addEventListener('pointerdown', end, { passive: true, signal })
}

/** Pages are placed in their column: the elements around it have no height. */
function findContent(el: HTMLElement): Element | null {
  let content = el.firstElementChild
  while (content?.clientHeight === 0) content = content.firstElementChild
  return content
}
