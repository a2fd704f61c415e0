import { cssFamilies } from '#common/fonts/css-families.ts'
import { usualFont } from '#common/text/engine-measures.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import type { MarkJson } from '../document-json.ts'

/** What paragraphs look like that say nothing themselves, such as those of a document's usual style. */
export interface UsualLook {
  /** by name or as a mark, which may have other fonts for other scripts; the size is in pt */
  readonly font: { readonly family: string | MarkJson; readonly size: number }
  /** Without it, lines are 1.2 times as high as their letters. */
  readonly lineBox?: LineBox
  /** px above and below a paragraph; 0 when absent */
  readonly before?: number
  readonly after?: number
  /** what holds for headings instead, by their `headingLevel` */
  readonly headings?: readonly UsualLook[]
  /** The lists of the text's container (`listMap`), by which markers are as wide and as far in as drawn. */
  readonly lists?: Readonly<Record<string, unknown>> | undefined
}

/** How high lines are: as a box says, or by a CSS line height. */
export interface LineLook {
  readonly lineBox: LineBox | undefined
  readonly lineHeight: number
}

/** The engine's own: what texts on slides and in their shapes have that name nothing. */
export const engineLook: UsualLook = { font: usualFont }

export const engineFontSize = `${engineLook.font.size}pt`

/** The same list that texts in this font have (`itemsOf`): the canvas takes any other for a new font, which costs time. */
export const engineFamilies = () => cssFamilies(String(engineLook.font.family))
