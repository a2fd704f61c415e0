/** px at either end of a row that takes others in, where they land beside it */
const besideZone = 3

export const landedClasses = {
  INSERT_TOP: 'landed-up',
  INSERT_BOTTOM: 'landed-down',
  INSERT_INNER: 'landed-inner',
  INSERT_UNKNOWN: 'landed-unknown',
} as const

/** Where dragged rows land by the row under the pointer; unknown: they don't. */
export type InsertType = keyof typeof landedClasses

/** What the row under the pointer allows */
export interface LandingRules {
  readonly allowBeside: boolean
  readonly allowInside: boolean
}

/** `y` is px from the top of the row, `height` px that it has. */
export function insertTypeAt(
  { y, height }: { readonly y: number; readonly height: number },
  { allowBeside, allowInside }: LandingRules,
): InsertType {
  if (!allowBeside) return allowInside ? 'INSERT_INNER' : 'INSERT_UNKNOWN'
  if (!allowInside) return y > height / 2 ? 'INSERT_BOTTOM' : 'INSERT_TOP'
  if (y > height - besideZone) return 'INSERT_BOTTOM'
  return y < besideZone ? 'INSERT_TOP' : 'INSERT_INNER'
}

/** Shows during a drag where the rows would land. */
export class LandingMark {
  readonly #body: HTMLElement
  readonly #element: HTMLElement

  constructor(body: HTMLElement) {
    this.#body = body
    this.#element = body.appendChild(document.createElement('div'))
    this.#element.className = 'data-table-draggable-indicator'
    this.#element.hidden = true
  }

  show({ top, height }: DOMRect, insertType: InsertType): void {
    const element = this.#element
    // Measured before anything is written, or each step of the drag would lay out the page once more.
    const bodyTop = this.#body.getBoundingClientRect().top
    element.className = 'data-table-draggable-indicator'
    if (insertType !== 'INSERT_UNKNOWN') element.classList.add(landedClasses[insertType])
    element.style.top = `${top - bodyTop}px`
    element.style.height = `${height}px`
    element.hidden = false
  }

  hide(): void {
    this.#element.hidden = true
  }

  remove(): void {
    this.#element.remove()
  }
}
