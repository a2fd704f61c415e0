import { drawnFamilies } from './drawn-families.ts'
import { plainAttributes, styleAttributes, styleProperties, textElements } from './known-names.ts'
import type { ParsedSvg } from './parse-svg.ts'
import { matches, type StyledPlace } from './selectors.ts'
import { type Declaration, readDeclarations, type StyleRule, StyleSheet } from './style-sheet.ts'
import { type DrawingNames, idIn, longestValue, readStyleValue } from './style-value.ts'
import { noStyle, type SvgElement } from './svg-element.ts'

/**
 * A step is to compare a selector with an element, or to give that so many letters of a style. Large drawings of ordinary
 * programs take a million.
 */
const mostSteps = 5_000_000
const lettersOfStep = 10

/** A picture within a drawing, fit to be shown. */
export interface InnerPicture {
  readonly address: string
  /** ms */
  readonly cost: number
}

/**
 * The drawing with known attributes and styles alone, whose addresses lead to its own elements and to the
 * pictures that `pictureOf` gives.
 */
export function resolveSvg(
  { root, styleSheet }: ParsedSvg,
  pictureOf: (address: string) => InnerPicture | undefined,
): SvgElement {
  return new Resolver(root, new StyleSheet(styleSheet), pictureOf).resolve(root, undefined)
}

class Resolver {
  /** by the file's own names */
  readonly #ids = new Map<string, string>()
  readonly #named = new Map<SvgElement, string>()
  readonly #sheet: StyleSheet
  /** custom properties, as they are where `resolve` has got to */
  readonly #variables: Map<string, string>
  /** what the open elements have changed in `#variables`, with the values from before: undefined for new ones */
  readonly #changes: (readonly [name: string, before: string | undefined])[] = []
  readonly #names: DrawingNames
  readonly #pictureOf: (address: string) => InnerPicture | undefined
  #stepCount = 0

  constructor(
    root: SvgElement,
    sheet: StyleSheet,
    pictureOf: (address: string) => InnerPicture | undefined,
  ) {
    this.#sheet = sheet
    this.#variables = new Map(sheet.variables)
    this.#names = { idOf: id => this.#ids.get(id), variables: this.#variables }
    this.#pictureOf = pictureOf
    this.#nameAll(root)
  }

  resolve(element: SvgElement, parent: StyledPlace | undefined): SvgElement {
    const classes = new Set(element.attributes.get('class')?.match(/\S+/g))
    const place = { element, classes, parent }
    const changesAround = this.#changes.length
    // First, as it may set variables for all within.
    const style = this.#styleOf(place)
    const picture = element.name === 'image' ? this.#pictureIn(element) : undefined
    const attributes = this.#attributesOf(element)
    if (picture) attributes.set('href', picture.address)
    const children = element.children.map(child =>
      typeof child === 'string' ? child : this.resolve(child, place),
    )
    this.#takeBack(changesAround)
    return { name: element.name, attributes, style, children, pictureCost: picture?.cost ?? 0 }
  }

  #setVariable(name: string, value: string): void {
    this.#changes.push([name, this.#variables.get(name)])
    this.#variables.set(name, value)
  }

  /** Leaves only the first `count` changes: a variable that an element sets holds for this element and all within. */
  #takeBack(count: number): void {
    while (this.#changes.length > count) {
      const [name, before] = this.#changes.pop()!
      if (before === undefined) this.#variables.delete(name)
      else this.#variables.set(name, before)
    }
  }

  /** Of several elements with the same name, addresses mean the first. */
  #nameAll(element: SvgElement): void {
    const id = element.attributes.get('id')
    if (id !== undefined && !this.#ids.has(id)) {
      const name = `i${this.#ids.size}`
      this.#ids.set(id, name)
      this.#named.set(element, name)
    }
    for (const child of element.children) if (typeof child !== 'string') this.#nameAll(child)
  }

  #pictureIn({ attributes }: SvgElement): InnerPicture | undefined {
    const address = attributes.get('href')
    return address === undefined ? undefined : this.#pictureOf(address)
  }

  #attributesOf(element: SvgElement): Map<string, string> {
    const attributes = new Map<string, string>()
    const name = this.#named.get(element)
    if (name !== undefined) attributes.set('id', name)
    for (const [key, value] of element.attributes) {
      if (plainAttributes.has(key)) {
        if (value.length <= longestValue || holdsPoints(element, key)) attributes.set(key, value)
      } else if (styleAttributes.has(key)) {
        const known = this.#valueOf(key, value)
        if (known !== undefined) attributes.set(key, known)
      } else if (key === 'href' && element.name !== 'image' && element.name !== 'a') {
        const id = idIn(value, this.#names)
        if (id !== undefined) attributes.set(key, `#${id}`)
      }
    }
    return attributes
  }

  #styleOf(place: StyledPlace): ReadonlyMap<string, string> {
    const own = place.element.attributes.get('style')
    if (own === undefined && this.#sheet.isEmpty) return noStyle
    const declarations = this.#matchingRules(place).flatMap(rule => rule.declarations)
    if (own !== undefined) declarations.push(...readDeclarations(own))

    const style = new Map<string, string>()
    const isImportant = ({ isImportant }: Declaration) => isImportant
    const ordered = declarations.some(isImportant)
      ? [...declarations.filter(one => !one.isImportant), ...declarations.filter(isImportant)]
      : declarations
    // First, as they also hold for the properties before them.
    for (const { property, value } of ordered) {
      if (property.startsWith('--')) this.#setVariable(property, value)
    }
    for (const { property, value } of ordered) {
      if (!styleProperties.has(property)) continue
      const known = this.#valueOf(property, value)
      if (!known) continue
      // Anew at the end: "font" takes back what "font-size" said before it.
      style.delete(property)
      style.set(property, known)
    }
    return style
  }

  #valueOf(property: string, source: string): string | undefined {
    const value = readStyleValue(source, this.#names)
    return value && property === 'font-family' ? drawnFamilies(value) : value
  }

  #matchingRules(place: StyledPlace): StyleRule[] {
    const { element, classes } = place
    if (this.#sheet.isEmpty) return []
    const keys = [`#${element.attributes.get('id')}`, ...Array.from(classes, one => `.${one}`)]
    const found: StyleRule[] = []
    for (const key of [...keys, element.name, '*']) {
      const rules = this.#sheet.rulesFor(key)
      this.#stepCount += rules.length
      for (const rule of rules) {
        if (!matches(rule.selector, place)) continue
        found.push(rule)
        this.#stepCount += rule.length / lettersOfStep
      }
      if (this.#stepCount > mostSteps) {
        throw new Error('The style sheets of the drawing are too long.')
      }
    }
    return found.sort(
      (one, other) =>
        one.selector.specificity - other.selector.specificity || one.order - other.order,
    )
  }
}

/** Of an outline, or of each letter in a text. All else is read again whenever the element is used. */
function holdsPoints({ name }: SvgElement, key: string): boolean {
  return key === 'd' || key === 'points' || textElements.has(name)
}
