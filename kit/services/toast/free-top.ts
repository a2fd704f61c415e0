/** px from the edges of a shared container */
export interface ToastPlace {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/** px */
const gap = 8

/** Where a toast covers none of those that were there before it, in the direction in which they pile up. */
export function freeTop(
  wanted: ToastPlace,
  others: readonly ToastPlace[],
  direction: 'down' | 'up',
): number {
  let { top } = wanted
  // Each step passes one of the others for good, so there are no more steps than others.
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
