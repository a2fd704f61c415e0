import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { fitsTextFlag, option } from './option-numbers.ts'
import type { ShapeOptions } from './shape-options.ts'

/** What stands in `a:bodyPr` for a shape that is as high as its text. */
export function textFit(options: ShapeOptions): XmlElement[] {
  return options.flag(option.textFlags, fitsTextFlag) ? [makeElement('a:spAutoFit')] : []
}
