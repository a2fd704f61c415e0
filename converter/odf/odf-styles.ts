import { childElement, elements, type XmlElement } from '../xml/xml-element.ts'
import { readLength, readShare } from './lengths.ts'

/** What a style says, by attribute. */
export type Properties = ReadonlyMap<string, string>

interface Style {
  readonly element: XmlElement
  readonly parent: string | undefined
}

/** Styles of styles; more come from damaged files. */
const deepest = 30
const fontSize = 'fo:font-size'

/** The styles of a document, with what they take from others. */
export class OdfStyles {
  readonly #styles = new Map<string, Style>()
  readonly #resolved = new Map<string, Properties>()
  readonly #fonts = new Map<string, string>()

  /** Those of the content count over those of the document. */
  constructor(roots: readonly (XmlElement | undefined)[]) {
    for (const root of roots) {
      for (const list of root ? elements(root) : []) {
        for (const style of elements(list)) this.#add(style)
      }
    }
  }

  /** The element of a style, for what isn't said in attributes. */
  find(family: string, name: string | undefined): XmlElement | undefined {
    return this.#styles.get(`${family} ${name}`)?.element
  }

  /** With all that its parents and the whole family have. */
  propertiesOf(family: string, name: string | undefined): Properties {
    return this.#resolve(family, name ?? '', 0)
  }

  /** The first element with the name in the style or its parents. */
  findIn(
    family: string,
    name: string | undefined,
    path: readonly string[],
  ): XmlElement | undefined {
    let next = name
    for (let depth = 0; next !== undefined && depth < deepest; depth++) {
      const style = this.#styles.get(`${family} ${next}`)
      const found = path.reduce<XmlElement | undefined>(childElement, style?.element)
      if (found) return found
      next = style?.parent
    }
    return undefined
  }

  fontNamed(name: string): string {
    return this.#fonts.get(name) ?? name
  }

  #add(element: XmlElement): void {
    const { attributes, name } = element
    const own = attributes['style:name'] ?? ''
    if (name === 'style:font-face') {
      const font = attributes['svg:font-family']?.split(',')[0]?.trim()
      if (font) this.#fonts.set(own, font.replace(/^(['"])(.*)\1$/, '$2'))
      return
    }
    const family = name === 'style:style' ? attributes['style:family'] : name
    const isUsual = name === 'style:default-style'
    const key = isUsual ? `${attributes['style:family']} ` : `${family} ${own}`
    this.#styles.set(key, { element, parent: attributes['style:parent-style-name'] })
  }

  #resolve(family: string, name: string, depth: number): Properties {
    const key = `${family} ${name}`
    const known = this.#resolved.get(key)
    if (known) return known
    const style = this.#styles.get(key)
    const parent = style?.parent ?? ''
    const inherited =
      name === '' || depth >= deepest ? undefined : this.#resolve(family, parent, depth + 1)
    const properties = new Map(inherited)
    for (const part of style ? elements(style.element) : []) {
      if (!part.name.endsWith('-properties')) continue
      for (const [attribute, value] of Object.entries(part.attributes)) {
        properties.set(attribute, value)
      }
    }
    const size = scaleFont(properties.get(fontSize), inherited?.get(fontSize))
    if (size) properties.set(fontSize, size)
    this.#resolved.set(key, properties)
    return properties
  }
}

/** A size in percent is one of the parent's. */
export function scaleFont(size: string | undefined, outer: string | undefined): string | undefined {
  const share = readShare(size)
  return share === undefined ? size : `${share * (readLength(outer) ?? 12)}pt`
}
