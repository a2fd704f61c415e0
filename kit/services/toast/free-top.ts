/** px from the edges of a shared container */
export interface ToastPlace {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/** px */
const gap = 8

/** The first top, from the wanted one in this direction, at which a toast covers none of the others */
export function freeTop(
  wanted: ToastPlace,
  others: readonly ToastPlace[],
  direction: 'down' | 'up',
): number {
  let { top } = wanted
  // Ends, since each step leaves one of the others behind.
  for (;;) {
    const other = others.find(place => overlap({ ...wanted, top }, place))
    if (!other) return top
    top = direction === 'down' ? other.top + other.height + gap : other.top - wanted.height - gap
  }
}

function overlap(a: ToastPlace, b: ToastPlace): boolean {
  return (
    a.left < b.left + b.width &&
    b.left < a.left + a.width &&
    a.top < b.top + b.height &&
    b.top < a.top + a.height
  )
}
