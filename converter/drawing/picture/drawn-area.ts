/** px, in the coordinates of the figures */
export interface DrawnArea {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}
