import type { Bound } from '../grid/geometry.ts'
import { SIGN_COLOR } from '../shared/grid-look.ts'

/** Square, px at zoom 1. */
export const filterButtonSize = 13
/** px at zoom 1 that it keeps from the cell's upper and right edge */
const filterButtonMargin = 4

/** A button at the right end of a cell. */
export abstract class DropdownButton {
  hover: boolean

  constructor(hover: boolean) {
    this.hover = hover
  }

  setHover(hover: boolean): void {
    this.hover = hover
  }

  abstract getColor(): string
  /** px at the cell's right edge that texts keep free */
  abstract getPadding(): number
}

/** Stands in the header cells of a filter and in the field cells of a pivot table. */
export class FilterDropdownButton extends DropdownButton {
  /** px; one less than the button and its margin take */
  static getPadding(): number {
    return 16
  }

  /** The column, or field, is filtered. */
  readonly isActive: boolean
  readonly disabled: boolean

  constructor({ hover = false, isActive = false, disabled = false } = {}) {
    super(hover)
    this.isActive = isActive
    this.disabled = disabled
  }

  getColor(): string {
    return SIGN_COLOR
  }

  getBgColor(): string {
    return this.hover ? '#F6F8FA' : 'rgba(255, 255, 255, 0.85)'
  }

  getPadding(): number {
    return FilterDropdownButton.getPadding()
  }
}

/** Stands in cells that take a value out of a list. */
export class ValidationDropdownButton extends DropdownButton {
  static getPadding(): number {
    return 13
  }

  readonly isOnDark: boolean

  constructor({ hover = false, isOnDark = false } = {}) {
    super(hover)
    this.isOnDark = isOnDark
  }

  getColor(): string {
    if (this.isOnDark) return `rgba(255, 255, 255, ${this.hover ? 0.7 : 0.4})`
    return this.hover ? '#888A8B' : '#BBBCBD'
  }

  getPadding(): number {
    return ValidationDropdownButton.getPadding()
  }
}

/** Where a cell's filter button is. The zoom is that of the cell's box. */
export function filterDropdownBound(cell: Bound, zoom = 1): Bound {
  const size = filterButtonSize * zoom
  return {
    x: cell.x + cell.width - (filterButtonSize + filterButtonMargin) * zoom,
    y: cell.y + filterButtonMargin * zoom,
    width: size,
    height: size,
  }
}
