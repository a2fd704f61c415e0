import type { HighlightRange } from '../../range/highlight-range.ts'

/** How an area shows. All values are those of CSS. */
export interface AreaLook {
  readonly className: string
  /** Of the inside; without one only the border shows. */
  readonly color?: string
  readonly borderStyle?: string
  /** px by which the rectangle grows on every side */
  readonly outerOffset?: number
}

/** One rectangle over the cells. Without a range it doesn't show. */
export class SelectionArea {
  readonly color: string | undefined
  readonly borderStyle: string | undefined
  readonly outerOffset: number
  readonly #className: string
  cellRange: HighlightRange | null = null
  /** The active cell is in this area, and its inside stays clear. */
  hasHighlight = false
  /** Has a handle to fill cells with. */
  hasCorner = false
  hasBackground = true

  constructor({ className, color, borderStyle, outerOffset = 0 }: AreaLook) {
    this.#className = className
    this.color = color
    this.borderStyle = borderStyle
    this.outerOffset = outerOffset
  }

  /** Whether the mouse passes through the area to the cells below. */
  get preventPointer(): boolean {
    return this.hasHighlight
  }

  isEmpty(): boolean {
    return this.cellRange === null
  }

  clear(): void {
    this.cellRange = null
  }

  getClassName(): string {
    return this.#className
  }
}
