import type { OfficePackage } from '../container/office-package.ts'

/** Gives each picture that the document shows a name, by which the page asks for it later. */
export interface ImageNames {
  /**
   * The name for a picture part of the package, or of one inside it. The same part always has the same name. `styles` are
   * rules that a drawing gets beside its own.
   */
  nameOf(part: string, inner?: OfficePackage, styles?: string): string
}

/** Also takes pictures that a reader draws itself. */
export interface DrawnImages extends ImageNames {
  /** The name for an SVG text. Each `href` in it that is a picture's name becomes that picture. */
  nameOfDrawing(svg: string): string
}
