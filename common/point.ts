/** A place, counted to the right and down: in px, unless its owner counts in something else. */
export interface Point {
  readonly x: number
  readonly y: number
}
