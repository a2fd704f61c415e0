import type { Coord } from '../../range/coord.ts'
import type { CellLink, HyperlinkState } from '../cells/cell-properties.ts'
import type { WorkbookParts } from '../workbook/parts.ts'
import type { HyperlinkJson } from '../workbook/snapshot.ts'
import { toSafeHref } from './link-address.ts'

/** What a link has apart from its cell. */
export type LinkContent = Pick<HyperlinkJson, 'id' | 'display' | 'location'>

/** The link of a cell to an address outside the workbook. */
export class Hyperlink implements CellLink {
  protected readonly sheet: WorkbookParts['sheet']
  readonly id: string
  row: number
  col: number
  display: string
  location: string

  constructor({ id, row, col, display, location }: HyperlinkJson, sheet: WorkbookParts['sheet']) {
    this.sheet = sheet
    this.id = id
    this.row = row
    this.col = col
    this.display = display
    this.location = location
  }

  isInternal(): boolean {
    return false
  }

  getId(): string {
    return this.id
  }

  getDisplay(): string {
    return this.display
  }

  setDisplay(display: string): void {
    this.display = display
  }

  getLocation(): string {
    return this.location
  }

  setLocation(location: string): void {
    this.location = location
  }

  getCoords(): Coord {
    return { row: this.row, col: this.col }
  }

  /** The caller has to update the `link` property of both cells. */
  updateCoords({ row, col }: Readonly<Coord>): void {
    this.row = row
    this.col = col
  }

  repair({ location }: { readonly location: string }): void {
    this.setLocation(location)
  }

  /** Sheets may have appeared since. */
  recalcUnknownRefs(): void {}

  destroy(): void {}

  toJSON(): HyperlinkJson {
    const { id, row, col, display, location } = this
    return { id, row, col, display, location }
  }

  getStateJSON(): HyperlinkState {
    return { ...this.toJSON(), href: toSafeHref(this.location) }
  }
}
