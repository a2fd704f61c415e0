import type { XmlElement } from '../../../xml/xml-element.ts'
import { type OdfStyles, overlay, type Properties } from '../../odf-styles.ts'
import { outlineLetters } from './outline-letters.ts'
import { makeRunLook } from './run-look.ts'

const known = new WeakMap<OdfStyles, TextLooks>()

/** The looks of texts, each made once: hundreds of slides have the same few. */
export class TextLooks {
  readonly #styles: OdfStyles
  /** by what is below, then by the style above it */
  readonly #overlays = new WeakMap<Properties, Map<string, Properties>>()
  /** by the text's properties, then by element and ground */
  readonly #elements = new WeakMap<Properties, Map<string, XmlElement>>()

  private constructor(styles: OdfStyles) {
    this.#styles = styles
  }

  static of(styles: OdfStyles): TextLooks {
    const looks = known.get(styles) ?? new TextLooks(styles)
    known.set(styles, looks)
    return looks
  }

  /** What a style changes of the look of its surroundings. */
  over(below: Properties, family: 'paragraph' | 'text', style: string | undefined): Properties {
    if (!style) return below
    const overlays = this.#overlays.get(below) ?? new Map<string, Properties>()
    this.#overlays.set(below, overlays)
    const key = `${family} ${style}`
    let found = overlays.get(key)
    if (!found) {
      found = overlay(below, this.#styles.changesOf(family, style))
      overlays.set(key, found)
    }
    return found
  }

  /** Writes `a:rPr` and the like. */
  elementFor(name: string, look: Properties, ground: string | undefined): XmlElement {
    const elements = this.#elements.get(look) ?? new Map<string, XmlElement>()
    this.#elements.set(look, elements)
    const key = `${name} ${ground}`
    let found = elements.get(key)
    if (!found) {
      found = outlineLetters(makeRunLook(name, look, this.#styles, ground), look)
      elements.set(key, found)
    }
    return found
  }
}
