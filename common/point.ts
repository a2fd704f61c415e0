/** A place from the corner where both count from: in px, unless its owner counts in something else. */
export interface Point {
  readonly x: number
  readonly y: number
}
