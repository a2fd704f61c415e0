export interface Point {
  readonly x: number
  readonly y: number
}

export interface MutablePoint {
  x: number
  y: number
}
