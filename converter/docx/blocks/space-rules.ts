import { pxFromPt } from '#common/css-units.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import type { ReadParagraph } from '../text/paragraph-builder.ts'

/** "Automatic" spaces in px: what browsers leave between paragraphs, or a fixed one where spaces add up */
const automaticSpaces = { joined: pxFromPt(14), fixed: pxFromPt(5) } as const

export interface UpperParagraph {
  readonly paragraph: ReadParagraph
  /** px that it keeps below itself */
  readonly after: number
}

/** How much space files ask for between two blocks. All lengths are px. */
export class SpaceRules {
  /** Of the spaces below one paragraph and above the next, only the larger one counts. Otherwise they add up. */
  readonly #joinsSpacing: boolean
  readonly #automatic: number

  constructor(joinsSpacing: boolean) {
    this.#joinsSpacing = joinsSpacing
    this.#automatic = joinsSpacing ? automaticSpaces.joined : automaticSpaces.fixed
  }

  /** What a paragraph keeps below itself, if the next one doesn't change it. */
  below({ autoAfter, after = 0 }: ParagraphProperties): number {
    return autoAfter ? this.#automatic : after
  }

  /** What each of two paragraphs keeps of the space between them. */
  between(upper: UpperParagraph, lower: ReadParagraph): { ofUpper: number; ofLower: number } {
    const isSameStyle = upper.paragraph.styleId === lower.styleId
    const isSameList = upper.paragraph.isListed && lower.isListed
    const { autoAfter, contextualSpacing } = upper.paragraph.properties
    const hasNoneBelow = (isSameList && autoAfter) || (isSameStyle && contextualSpacing)
    const ofUpper = hasNoneBelow ? 0 : upper.after
    const { properties } = lower
    const hasNoneAbove =
      (isSameList && properties.autoBefore) || (isSameStyle && properties.contextualSpacing)
    if (hasNoneAbove) return { ofUpper, ofLower: 0 }
    const before = properties.autoBefore ? this.#automatic : (properties.before ?? 0)
    return { ofUpper, ofLower: this.#joinsSpacing ? Math.max(0, before - ofUpper) : before }
  }

  /**
   * What a paragraph keeps above itself where no other is right above: its `own` space, and what is `left` to it by the
   * last paragraph between borders, if these are right above.
   */
  belowOther(
    { properties, styleId }: ReadParagraph,
    bordered: UpperParagraph | undefined,
    isBelowTable: boolean,
  ): { own: number; left: number } {
    const isSameStyle = bordered !== undefined && bordered.paragraph.styleId === styleId
    const hasNoneBelow = isSameStyle && bordered.paragraph.properties.contextualSpacing
    const below = hasNoneBelow ? 0 : (bordered?.after ?? 0)
    const hasNoneAbove = isBelowTable && isSameStyle && properties.contextualSpacing
    // What web pages leave between paragraphs isn't there above the first one.
    const automatic = isBelowTable ? this.#automatic : 0
    const before = properties.autoBefore ? automatic : (properties.before ?? 0)
    const own = hasNoneAbove ? 0 : before
    return { own, left: this.#joinsSpacing ? Math.max(0, below - own) : below }
  }
}
