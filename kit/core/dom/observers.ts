/*
 * The sizes and the visibility of elements. A table may hold thousands of watched elements, so all
 * of them share one observer of each kind.
 */

interface Listener<Entry> {
  readonly handler: (entry: Entry) => void
  /** what `this` is in `handler` */
  readonly scope: unknown
}

type Observer = Pick<ResizeObserver | IntersectionObserver, 'observe' | 'unobserve'>

/** Hands the reports of one observer to the listeners of each element, in their order. */
class SharedObserver<Entry extends { readonly target: Element }> {
  readonly #listeners = new WeakMap<Element, readonly Listener<Entry>[]>()
  readonly #observer: Observer

  constructor(create: (report: (entries: readonly Entry[]) => void) => Observer) {
    this.#observer = create(entries => {
      for (const entry of entries) this.#report(entry)
    })
  }

  watches(element: Element): boolean {
    return this.#listeners.has(element)
  }

  add(element: Element, listener: Listener<Entry>): () => void {
    const others = this.#listeners.get(element)
    this.#listeners.set(element, [...(others ?? []), listener])
    if (!others) this.#observer.observe(element)
    return () => this.remove(element, other => other === listener)
  }

  remove(element: Element, isMeant: (listener: Listener<Entry>) => boolean): void {
    const rest = this.#listeners.get(element)?.filter(listener => !isMeant(listener))
    if (!rest) return
    if (rest.length > 0) {
      this.#listeners.set(element, rest)
      return
    }
    this.#listeners.delete(element)
    this.#observer.unobserve(element)
  }

  #report(entry: Entry): void {
    for (const { handler, scope } of this.#listeners.get(entry.target) ?? []) {
      try {
        handler.call(scope, entry)
      } catch (error) {
        // The other elements of this report are none of this handler's business.
        reportError(error)
      }
    }
  }
}

let sizes: SharedObserver<ResizeObserverEntry> | undefined

/** Calls `handler` soon after, if it is the element's first, and whenever the size changes. */
export function addResizeListener(
  element: Element,
  handler: (entry: ResizeObserverEntry) => void,
  scope?: unknown,
): () => void {
  sizes ??= new SharedObserver(report => new ResizeObserver(report))
  return sizes.add(element, { handler, scope })
}

export function removeResizeListener(
  element: Element,
  handler: (entry: ResizeObserverEntry) => void,
): void {
  sizes?.remove(element, listener => listener.handler === handler)
}

/** `isVisible` is the same as `isIntersecting`. */
export type VisibilityEntry = IntersectionObserverEntry & { readonly isVisible: boolean }

const hasIntersectionObserver = typeof IntersectionObserver !== 'undefined'

let visibility: SharedObserver<VisibilityEntry> | undefined
/** The observers of single elements, made with the options that the element's first listener brought */
const ownVisibility = new WeakMap<Element, SharedObserver<VisibilityEntry>>()

/**
 * Calls `handler` when the element comes into the viewport or leaves it. The `options` of an
 * element's first listener hold until its last one has gone; those of later listeners are ignored. Does
 * nothing where the browser has no intersection observers.
 */
export function addIntersectionListener(
  element: Element,
  handler: (entry: VisibilityEntry) => void,
  scope: unknown = element,
  options?: IntersectionObserverInit,
): (() => void) | undefined {
  if (!hasIntersectionObserver) return undefined
  visibility ??= observeVisibility()
  const isFirst = !visibility.watches(element) && !ownVisibility.get(element)?.watches(element)
  if (isFirst && options) ownVisibility.set(element, observeVisibility(options))
  else if (isFirst) ownVisibility.delete(element)
  return (ownVisibility.get(element) ?? visibility).add(element, { handler, scope })
}

export function removeIntersectionListener(
  element: Element,
  handler: (entry: VisibilityEntry) => void,
): void {
  const observer = ownVisibility.get(element) ?? visibility
  observer?.remove(element, listener => listener.handler === handler)
}

function observeVisibility(options?: IntersectionObserverInit): SharedObserver<VisibilityEntry> {
  return new SharedObserver(
    report => new IntersectionObserver(entries => report(entries.map(withVisibility)), options),
  )
}

/** Browsers that have the flag themselves only set it for observers that track occlusion. */
function withVisibility(entry: IntersectionObserverEntry): VisibilityEntry {
  return Object.defineProperty(entry, 'isVisible', {
    value: entry.isIntersecting,
  }) as VisibilityEntry
}
