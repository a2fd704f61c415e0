/** How large a box is: in px, unless its owner counts in something else. */
export interface Size {
  readonly width: number
  readonly height: number
}
