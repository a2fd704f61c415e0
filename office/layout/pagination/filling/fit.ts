/** How much of an element fits into a height. */
export const FillResult = {
  ALL: 0,
  /** a first part */
  PARTIAL: 1,
  NONE: 2,
} as const

export type FillResultType = (typeof FillResult)[keyof typeof FillResult]

/** What of an element has to stay in a space that is too low for it. */
export const Need = {
  NOTHING: 0,
  /** what fits, even if it parts what is to stand together */
  WHAT_FITS: 1,
  /** at least its beginning, however high that is */
  SOMETHING: 2,
} as const

export type NeedType = (typeof Need)[keyof typeof Need]

/** Either everything, nothing, or what stands before the cut. */
export type Fit = typeof FillResult.ALL | typeof FillResult.NONE | Cut

/** Where an element is to be cut in two. Each kind of element cuts in its own way. */
export type Cut = BlockCut | TableCut | RowCut

export interface BlockCut {
  /** the first child that goes over the end */
  readonly child: Element
  /** how that child is cut itself, when its first part stays */
  readonly inner?: Cut
  /** px for a cell's text and the margin below it, if the space below its last paragraph needs more */
  readonly room?: number
}

/** How much of an element fits that stacks its children */
export type BlockFit = Exclude<Fit, Cut> | BlockCut

export interface TableCut extends BlockCut {
  /** for each row that was reached */
  readonly rooms: ReadonlyMap<Element, RowRoom>
}

export interface RowCut {
  /** for each visible cell */
  readonly cells: ReadonlyMap<Element, Fit>
}

export interface RowRoom {
  /** px from the row's top to the end of the space */
  readonly space: number
  readonly need: NeedType
}

/** Sums of heights are off by less than this, px. */
const rounding = 0.01

export function fits(height: number, space: number): boolean {
  return height <= space + rounding
}

export function isSameSpace(a: number, b: number): boolean {
  return Math.abs(a - b) <= rounding
}
