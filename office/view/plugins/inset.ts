/** px between an element's edges and its content */
export interface Inset {
  readonly l: number
  readonly t: number
  readonly r: number
  readonly b: number
}

export const noInset: Inset = Object.freeze({ l: 0, t: 0, r: 0, b: 0 })
