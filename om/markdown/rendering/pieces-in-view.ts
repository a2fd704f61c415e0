/** With "auto", the browser prefers the height that the piece had when it was last laid out. */
type Height = `${'auto ' | ''}${number}px`

/**
 * Has the browser lay a piece out only while it is near the view: all lines move when a text is zoomed or the phone is
 * turned. Elsewhere the piece is as high as it is said to be.
 */
export function layOutInView(piece: HTMLElement, height: Height): void {
  piece.style.contentVisibility = 'auto'
  piece.style.containIntrinsicBlockSize = height
}

/** The element within a piece that has its content. Its height is exact also where the piece has a given one. */
export function contentOf(piece: Element): Element {
  return piece.firstElementChild!
}

/**
 * Whether the piece is to have its exact height before anybody has seen it. In a long text the heights stay guesses until
 * then, as it would take too long to lay all pieces out: `showPieces` gives those an "auto" height.
 */
function needsExactHeight(piece: HTMLElement): boolean {
  const { contentVisibility, containIntrinsicBlockSize } = piece.style
  return contentVisibility === 'auto' && !containIntrinsicBlockSize.startsWith('auto')
}

/** Lays the pieces out one by one. Gives what sets their heights to those found, or null where all were right. */
export function* measurePieces(block: HTMLElement): Generator<undefined, (() => void) | null> {
  const heights = new Map<HTMLElement, number>()
  for (const piece of [...block.children] as HTMLElement[]) {
    if (!needsExactHeight(piece)) continue
    const height = heightOf(contentOf(piece))
    // A piece near the view is laid out, so it has the right height already.
    if (height !== heightOf(piece)) heights.set(piece, height)
    yield
  }
  if (heights.size === 0) return null
  return () => {
    for (const piece of heights.keys()) piece.style.contentVisibility = 'visible'
    // Reading a style applies all changes, and with this one the browser forgets the height that it remembers.
    for (const piece of heights.keys()) getComputedStyle(piece).contentVisibility
    for (const [piece, height] of heights) layOutInView(piece, `${height}px`)
  }
}

/** px, without the zoom. Nothing has a height while it isn't shown. */
function heightOf(element: Element): number {
  return Number.parseFloat(getComputedStyle(element).height) || 0
}
