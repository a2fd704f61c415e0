/** Parts cut away at each side, as shares of the picture. */
export interface Cut {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export const uncut: Cut = { left: 0, top: 0, right: 0, bottom: 0 }
