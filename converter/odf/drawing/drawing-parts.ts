import type { ReadingBudget } from '../../container/reading-budget.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { EmbeddedSheet } from './embedded-sheet.ts'

/** px */
export interface PictureSize {
  readonly width: number
  readonly height: number
}

/** Where drawings leave what doesn't stand in them. Each call gives the id by which they refer to it. */
export interface DrawingParts {
  /** Files write equal cells once with a count: whoever writes them out says so here. */
  readonly budget: ReadingBudget
  /** Undefined for a picture that is missing. */
  addPicture(path: string): string | undefined
  /** Undefined for an object that is no chart. */
  addChart(path: string): string | undefined
  /** The formula (`m:oMath`) that an object holds; undefined for an object of another kind. */
  readFormula(path: string): XmlElement | undefined
  /** The first sheet that an object holds; undefined for an object of another kind. */
  readSheet(path: string): EmbeddedSheet | undefined
  /** Undefined for an address that leads nowhere from here. */
  addLink(address: string): string | undefined
  sizeOfPicture(path: string): PictureSize | undefined
}
