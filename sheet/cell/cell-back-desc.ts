import type { CellStyle } from '../model/style/cell-style.ts'
import type { BorderList, DiagonalList } from '../model/style/part-records.ts'
import { CELL_DEFAULTS } from '../shared/grid-look.ts'

interface Border {
  readonly b?: BorderList | null
  readonly d?: DiagonalList | null
}

/** What is painted behind a cell's text: its fill and its lines, in CSS colours. null is no line. */
export class CellBackDesc {
  fill: string = CELL_DEFAULTS.FILL_COLOR
  borderTopColor: string | null = null
  borderRightColor: string | null = null
  borderBottomColor: string | null = null
  borderLeftColor: string | null = null
  /** Through the whole of a merged cell. */
  diagonals: DiagonalList | null = null

  setFill(color: string): void {
    this.fill = color
  }

  setTopBorder(color: string | null): void {
    this.borderTopColor = color
  }

  setRightBorder(color: string | null): void {
    this.borderRightColor = color
  }

  setBottomBorder(color: string | null): void {
    this.borderBottomColor = color
  }

  setLeftBorder(color: string | null): void {
    this.borderLeftColor = color
  }

  /** A line that the border doesn't have is none. */
  setBorder({ b, d }: Border): void {
    const [top, right, bottom, left] = b ?? []
    this.borderTopColor = top || null
    this.borderRightColor = right || null
    this.borderBottomColor = bottom || null
    this.borderLeftColor = left || null
    this.diagonals = d ?? null
  }

  /** A line that the border doesn't have stays. */
  mergeBorder({ b, d }: Border): void {
    const [top, right, bottom, left] = b ?? []
    this.borderTopColor = top || this.borderTopColor
    this.borderRightColor = right || this.borderRightColor
    this.borderBottomColor = bottom || this.borderBottomColor
    this.borderLeftColor = left || this.borderLeftColor
    this.diagonals = d ?? this.diagonals
  }

  /** Unless it replaces the border, lines that the style doesn't have stay. */
  setStyle(style: CellStyle, replacesBorder = true): this {
    if (style.isDefault()) return this
    const { bg } = style.getFill()
    if (bg) this.fill = `#${bg}`
    if (replacesBorder) this.setBorder(style.getBorder())
    else this.mergeBorder(style.getBorder())
    return this
  }
}
