import type { Size } from '#common/size.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'

/** `office:text` of another file, with the styles that it brings along */
export interface EmbeddedText {
  readonly text: XmlElement
  readonly styles: OdfStyles
}

export interface EmbeddedFormula {
  /** `m:oMath` */
  readonly equation: XmlElement
  /** pt of its letters */
  readonly size: number
}

/** A sheet that is shown among the words or on a slide of another file. */
export interface EmbeddedSheet {
  readonly table: XmlElement
  /** those of its own file */
  readonly styles: OdfStyles
  readonly seen: SeenArea
}

/** A drawing of another file. */
export interface EmbeddedDrawing {
  /** the one that is shown, with its shapes */
  readonly page: XmlElement
  /** those of its own file */
  readonly styles: OdfStyles
  /** for the pictures in it */
  readonly parts: DrawingParts
  readonly seen: SeenArea
}

/** The part of a sheet or drawing that its frame shows, in 1/12700 pt. Its sides are 0 where the file doesn't say them. */
export interface SeenArea extends Size {
  readonly left: number
  readonly top: number
}

/**
 * What drawings refer to, by its path in the file. What is added becomes part of the new file, where the drawing names it by
 * the id that it gets; what is read is written in the drawing itself.
 */
export interface DrawingParts {
  /** Files write equal cells once with a count: whoever writes them out says so here. */
  readonly budget: ReadingBudget
  /** Undefined for a picture that is missing. */
  addPicture(path: string): string | undefined
  /** Undefined for an object that is no chart. */
  addChart(path: string): string | undefined
  /** The formula that an object holds; undefined for an object of another kind. */
  readFormula(path: string): EmbeddedFormula | undefined
  /** The first sheet that an object holds; undefined for an object of another kind. */
  readSheet(path: string): EmbeddedSheet | undefined
  /** The drawing that an object holds; undefined for an object of another kind. */
  readDrawing(path: string): EmbeddedDrawing | undefined
  /** The text that an object holds; undefined for an object of another kind. */
  readText(path: string): EmbeddedText | undefined
  /** Undefined for an address that leads nowhere from here. */
  addLink(address: string): string | undefined
  sizeOfPicture(path: string): Size | undefined
}
