/** Watches which elements come near the view. One that has been near counts as near from then on. */
export class NearElements {
  readonly #near = new WeakSet<Element>()
  readonly #observer: IntersectionObserver

  /** They are near at a screen's distance: a fast swipe goes no further while a picture loads. */
  constructor(scroller: Element, onNear: (element: Element) => void) {
    const isWindow = scroller === scroller.ownerDocument.body
    const options = { root: isWindow ? null : scroller, rootMargin: '100% 0px' }
    this.#observer = new IntersectionObserver(entries => {
      for (const { isIntersecting, target } of entries) {
        if (!isIntersecting) continue
        this.#observer.unobserve(target)
        this.#near.add(target)
        onNear(target)
      }
    }, options)
  }

  watch(element: Element): void {
    this.#observer.observe(element)
  }

  /** Watches one that counts as near from the start. `onNear` is still called for it. */
  watchNear(element: Element): void {
    this.#near.add(element)
    this.watch(element)
  }

  has(element: Element): boolean {
    return this.#near.has(element)
  }

  disconnect(): void {
    this.#observer.disconnect()
  }
}
