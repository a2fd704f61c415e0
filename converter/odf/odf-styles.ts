import { chainOf, longestChain } from '../chain-of.ts'
import { firstFamily } from '../fonts/first-family.ts'
import { childElement, elements, type XmlElement } from '../xml/xml-element.ts'
import { noProperties, overlay, ownProperties, type Properties } from './properties.ts'

interface Style {
  readonly element: XmlElement
  readonly parent: string | undefined
  /** Programs made it for one thing of the text, and no author named it. */
  readonly isAutomatic: boolean
}

/** That of drawings whose own looks name no other, and of the cells of tables on slides. */
export const usualDrawingStyle = 'standard'

/** What a style says for itself alone. All else holds for the styles that are based on it, too. */
const ownAlone: ReadonlySet<string> = new Set(['style:default-outline-level', 'style:map'])

/** Gradients and the like have names of drawings, templates of tables those of tables or texts. */
const nameAttributes = ['style:name', 'draw:name', 'table:name', 'text:style-name']

/** The styles of a document, with what they take from others. */
export class OdfStyles {
  /** By family and name, with a space between them. What holds for a whole family stands under an empty name. */
  readonly #styles = new Map<string, Style>()
  readonly #resolved = new Map<string, Properties>()
  readonly #changes = new Map<string, Properties>()
  readonly #fonts = new Map<string, string>()
  readonly #fixedFonts = new Set<string>()
  readonly #usualDrawing: Properties

  /**
   * Of styles with the same family and name, that of the last root counts: the content comes after the document's own styles.
   * `usualDrawing` is what drawings have without any.
   */
  constructor(roots: readonly (XmlElement | undefined)[], usualDrawing = noProperties) {
    this.#usualDrawing = usualDrawing
    for (const root of roots) {
      for (const list of root ? elements(root) : []) {
        const isAutomatic = list.name === 'office:automatic-styles'
        for (const style of elements(list)) this.#add(style, isAutomatic)
      }
    }
  }

  /** The element of a style, for what isn't said in attributes. */
  find(family: string, name: string | undefined): XmlElement | undefined {
    return this.#styles.get(`${family} ${name}`)?.element
  }

  /** All elements of one kind. */
  listAll(family: string): XmlElement[] {
    return Array.from(this.#styles).flatMap(([key, { element }]) =>
      key.startsWith(`${family} `) ? [element] : [],
    )
  }

  /** Whether a style is of one thing alone, so that what it says counts as said of that thing itself. */
  isAutomatic(family: string, name: string): boolean {
    return this.#styles.get(`${family} ${name}`)?.isAutomatic ?? false
  }

  /** The names of the style and its parents, the nearest first. */
  withParents(family: string, name: string | undefined): readonly string[] {
    return chainOf(name, next => this.#styles.get(`${family} ${next}`)?.parent)
  }

  /** With all that its parents and the whole family have. */
  propertiesOf(family: string, name: string | undefined): Properties {
    return this.#resolve(family, name ?? '', 0)
  }

  /** The first element at the path in the style, its parents or what the whole family has. */
  findIn(
    family: string,
    name: string | undefined,
    path: readonly string[],
  ): XmlElement | undefined {
    return this.#firstIn(family, this.#thoseSaying(path[0]!, family, name), path)
  }

  /** Like `findIn`, without what the whole family has. */
  findChangeIn(
    family: string,
    name: string | undefined,
    path: readonly string[],
  ): XmlElement | undefined {
    return this.#firstIn(family, this.withParents(family, name), path)
  }

  /** What the element of the style says there, or else that of the nearest of its parents. An empty name takes theirs back. */
  attributeOf(family: string, name: string | undefined, attribute: string): string | undefined {
    for (const next of this.#thoseSaying(attribute, family, name)) {
      const value = this.find(family, next)?.attributes[attribute]
      if (value !== undefined) return value
    }
    return undefined
  }

  /** The styles that are asked, one after the other, for an attribute or element of one. */
  #thoseSaying(subject: string, family: string, name = ''): readonly string[] {
    return ownAlone.has(subject) ? [name] : [...this.withParents(family, name), '']
  }

  #firstIn(
    family: string,
    names: readonly string[],
    path: readonly string[],
  ): XmlElement | undefined {
    for (const name of names) {
      const found = path.reduce(childElement, this.find(family, name))
      if (found) return found
    }
    return undefined
  }

  /** What the style itself says. */
  ownPropertiesOf(family: string, name: string | undefined): Properties {
    const style = this.find(family, name)
    return style ? ownProperties(style) : noProperties
  }

  /** Without what the whole family has: what a text changes of the look of its surroundings. */
  changesOf(family: string, name: string | undefined): Properties {
    const key = `${family} ${name ?? ''}`
    let changes = this.#changes.get(key)
    if (!changes) {
      changes = this.withParents(family, name || undefined).reduceRight<Properties>(
        (below, next) => overlay(below, this.ownPropertiesOf(family, next)),
        noProperties,
      )
      this.#changes.set(key, changes)
    }
    return changes
  }

  /** Fonts whose letters are all as wide as each other */
  get fixedFonts(): ReadonlySet<string> {
    return this.#fixedFonts
  }

  /** The font that the file calls `name`: fonts may have names of their own there. */
  fontNamed(name: string): string {
    return this.#fonts.get(name) ?? name
  }

  /** `isAutomatic` as `Style` has it. */
  #add(element: XmlElement, isAutomatic: boolean): void {
    const { attributes, name } = element
    const own = nameAttributes.map(key => attributes[key]).find(Boolean) ?? ''
    if (name === 'style:font-face') {
      const font = firstFamily(attributes['svg:font-family'])
      if (font) this.#fonts.set(own, font)
      if (font && attributes['style:font-pitch'] === 'fixed') this.#fixedFonts.add(font)
      return
    }
    const family = name === 'style:style' ? attributes['style:family'] : name
    const isUsual = name === 'style:default-style'
    const key = isUsual ? `${attributes['style:family']} ` : `${family} ${own}`
    const usual = isAutomatic && family === 'graphic' ? usualDrawingStyle : undefined
    const parent = attributes['style:parent-style-name'] || usual
    this.#styles.set(key, { element, parent, isAutomatic })
    // What holds for all drawings holds for those of presentations.
    if (key === 'graphic ') {
      this.#styles.set('presentation ', { element, parent: undefined, isAutomatic })
    }
  }

  #resolve(family: string, name: string, depth: number): Properties {
    const key = `${family} ${name}`
    const known = this.#resolved.get(key)
    if (known) return known
    const style = this.#styles.get(key)
    const parent = style?.parent ?? ''
    const inherited =
      name === '' || depth >= longestChain
        ? this.#usualOf(family)
        : this.#resolve(family, parent, depth + 1)
    const own = style ? ownProperties(style.element) : noProperties
    const properties = overlay(inherited, own)
    this.#resolved.set(key, properties)
    return properties
  }

  #usualOf(family: string): Properties {
    if (family !== 'graphic' && family !== 'presentation') return noProperties
    // Some programs say nothing of drawings, only how all paragraphs look: also those in shapes.
    return this.#styles.has('graphic ')
      ? this.#usualDrawing
      : overlay(this.#usualDrawing, this.propertiesOf('paragraph', undefined))
  }
}
