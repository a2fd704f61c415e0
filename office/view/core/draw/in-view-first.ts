/**
 * Gives the index of each place once: those in view first, as they are whenever somebody asks, then the others in
 * order. The browser tells what is in view with each frame, so nothing is measured.
 */
export function* inViewFirst(places: readonly (Element | null)[]): Generator<number, void> {
  const indexes = new Map(places.map((place, index) => [place, index]))
  const isGiven = places.map(() => false)
  const inView = new Set<number>()
  const observer = new IntersectionObserver(entries => {
    for (const { isIntersecting, target } of entries) {
      const index = indexes.get(target)!
      if (isIntersecting && !isGiven[index]) inView.add(index)
      else inView.delete(index)
    }
  })
  for (const place of places) if (place) observer.observe(place)
  try {
    let first = 0
    for (const _ of places) {
      while (isGiven[first]) first++
      const index = inView.size > 0 ? Math.min(...inView) : first
      isGiven[index] = true
      inView.delete(index)
      yield index
    }
  } finally {
    observer.disconnect()
  }
}
