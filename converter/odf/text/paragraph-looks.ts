import type { XmlElement } from '../../xml/xml-element.ts'
import type { LookOverlays } from '../look-overlays.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import type { LayoutHabits } from './layout-habits.ts'
import { withSpaceForLine } from './line-below-picture.ts'
import { numberStyle, withNumberLook } from './number-look.ts'
import type { ListPlace } from './paragraph-indents.ts'
import { makeParagraphProperties } from './paragraph-properties.ts'
import { makeRunProperties } from './run-properties.ts'
import { placeInSection, type SectionLook } from './section-look.ts'
import { withStopOfItem, withUsualStops } from './usual-stops.ts'

/** What decides how a paragraph looks */
interface PlacedParagraph {
  readonly element: XmlElement
  readonly style: string | undefined
  /** that of its style, over what a shape around the text says */
  readonly look: Properties
  readonly list: ListPlace | undefined
  /** the level of a heading, counted from 0 */
  readonly heading: number | undefined
  readonly section: SectionLook
  readonly isInShape: boolean
}

/** Writes the properties of a text's paragraphs (`w:pPr`). */
export class ParagraphLooks {
  readonly #styles: OdfStyles
  readonly #habits: LayoutHabits
  readonly #looks: LookOverlays
  /** by all that they are made of: a long text has few different ones */
  readonly #known = new Map<string, XmlElement>()

  constructor(styles: OdfStyles, habits: LayoutHabits, looks: LookOverlays) {
    this.#styles = styles
    this.#habits = habits
    this.#looks = looks
  }

  propertiesOf(paragraph: PlacedParagraph): XmlElement {
    const { element, look, list } = paragraph
    const styles = this.#styles
    const habits = this.#habits
    const usual = this.#usualProperties(paragraph)
    const own = list?.isNumbered ? numberStyle(element, styles, habits) : undefined
    const numbered = own
      ? withNumberLook(usual, makeRunProperties(this.#looks.over(look, 'text', own), styles))
      : usual
    const tabbed = habits.tabsFromIndent ? withUsualStops(numbered, element, styles) : numbered
    const stopped = habits.tabsFromIndent ? withStopOfItem(tabbed, list, styles) : tabbed
    return withSpaceForLine(stopped, element, look, styles)
  }

  /** Those that all paragraphs with this style have at this place. */
  #usualProperties(paragraph: PlacedParagraph): XmlElement {
    // What a shape says of its text isn't part of the key.
    if (paragraph.isInShape) return this.#make(paragraph)
    const { style, list, heading, section } = paragraph
    const { number, level, isNumbered, isOfStyle } = list ?? {}
    const place = `${section.left} ${section.right} ${section.ground}`
    const key = `${number} ${level} ${isNumbered} ${isOfStyle} ${heading} ${place} ${style}`
    const properties = this.#known.get(key) ?? this.#make(paragraph)
    this.#known.set(key, properties)
    return properties
  }

  #make({ look, style, list, heading, section }: PlacedParagraph): XmlElement {
    const role = { style, list, heading }
    const properties = makeParagraphProperties(look, role, this.#styles, this.#habits)
    return placeInSection(properties, section)
  }
}
