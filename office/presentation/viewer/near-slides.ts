/** Watches which slides come near the view. One that has been near counts as near from then on. */
export class NearSlides {
  readonly #near = new WeakSet<Element>()
  readonly #observer: IntersectionObserver

  /** Slides are near at a screen's distance: a fast swipe goes no further while a picture loads. */
  constructor(scroller: Element, onNear: (slide: Element) => void) {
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

  watch(slide: Element): void {
    this.#observer.observe(slide)
  }

  has(slide: Element): boolean {
    return this.#near.has(slide)
  }

  disconnect(): void {
    this.#observer.disconnect()
  }
}
