import type { Affordable } from '../../drawing/affordable-figure.ts'
import type { Box, Figure } from '../../drawing/figure.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { Placeholder } from '../pages/placeholders.ts'

export interface TableFigure {
  readonly kind: 'table'
  readonly box: Box
  /** `a:tbl` */
  readonly table: XmlElement
}

export type PageFigure = Figure | TableFigure

/** One thing on a page, placed where it is seen. */
export interface PageObject {
  readonly figure: PageFigure
  /** Its shapes are filled with the part of the page's background that lies behind them. */
  readonly showsGround?: boolean
  /** the address that a click on it opens */
  readonly link?: string
  /** the ids of the comments on it */
  readonly comments?: readonly string[]
  readonly placeholder?: Placeholder
  /** what a screen reader says of it, if it is a picture or chart */
  readonly alt?: string
}

/**
 * An object that the page's budget has room for. A table is always one: `tableNodes` asks the budget for each of its
 * rows, and leaves out the others.
 */
export type ShownObject = PageObject & { readonly figure: Affordable<Figure> | TableFigure }
