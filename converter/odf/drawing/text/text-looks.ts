import type { XmlElement } from '../../../xml/xml-element.ts'
import { LookOverlays } from '../../look-overlays.ts'
import type { OdfStyles } from '../../odf-styles.ts'
import type { Properties } from '../../properties.ts'
import { outlineLetters } from './outline-letters.ts'
import { makeRunLook } from './run-look.ts'

const known = new WeakMap<OdfStyles, TextLooks>()

/** The looks of texts, each written once: hundreds of slides have the same few. */
export class TextLooks extends LookOverlays {
  readonly #styles: OdfStyles
  /** by the text's properties, then by element and ground */
  readonly #elements = new WeakMap<Properties, Map<string, XmlElement>>()

  private constructor(styles: OdfStyles) {
    super(styles)
    this.#styles = styles
  }

  static of(styles: OdfStyles): TextLooks {
    const looks = known.get(styles) ?? new TextLooks(styles)
    known.set(styles, looks)
    return looks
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
