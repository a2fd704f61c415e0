/** An upright box around something, in the coordinates of what it lies in. */
export interface BoundingBox {
  left: number
  top: number
  right: number
  bottom: number
}

export const boxSides = ['left', 'top', 'right', 'bottom'] as const

export type BoxSide = (typeof boxSides)[number]
