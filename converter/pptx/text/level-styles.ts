import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import {
  overlay,
  type ParagraphProperties,
  readParagraphProperties,
} from './paragraph-properties.ts'
import type { RunProperties } from './run-properties.ts'
import type { TextSource } from './text-source.ts'
import { usualLook } from './usual-look.ts'

/** What a text body says of its paragraphs before they say anything themselves, by their level. */
export class LevelStyles {
  /** Whether the deck or a master says anything of such texts. */
  readonly hasDefaults: boolean
  readonly #colors: TextSource['colors']
  /** Later ones override earlier ones. */
  readonly #styles: readonly (XmlElement | RunProperties)[]
  readonly #levels = new Map<number, ParagraphProperties>()

  /** `run` is what the shape or table cell says of text that names no look of its own. */
  constructor(body: XmlElement, { colors, defaults }: TextSource, run: RunProperties | undefined) {
    const masters = elements(body).filter(({ name }) => /^p:\w+Style$/.test(name))
    const own = childrenNamed(body, 'a:lstStyle').reverse()
    // Placeholders take after the master, all other texts after the deck.
    const below = masters.length || !defaults ? masters : [defaults]
    this.hasDefaults = below.length > 0
    this.#colors = colors
    this.#styles = [usualLook(colors), ...below, ...(run ? [run] : []), ...own]
  }

  /** `level` counts from 0. */
  at(level: number): ParagraphProperties {
    let found = this.#levels.get(level)
    if (!found) {
      found = this.#styles.reduce<ParagraphProperties>(
        (below, style) => overlay(below, this.#read(style, level)),
        { bullet: {}, run: {} },
      )
      this.#levels.set(level, found)
    }
    return found
  }

  #read(style: XmlElement | RunProperties, level: number): ParagraphProperties {
    if (!('children' in style)) return { bullet: {}, run: style }
    return overlay(
      readParagraphProperties(childElement(style, 'a:defPPr'), this.#colors),
      readParagraphProperties(childElement(style, `a:lvl${level + 1}pPr`), this.#colors),
    )
  }
}
