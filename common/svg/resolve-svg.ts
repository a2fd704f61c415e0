/*
 * Walks a parsed drawing once, from its root inwards, and builds a new tree from it. For each
 * element the style comes first, as it may set custom properties that the attributes and all
 * children then read. Pictures and attributes follow, and the children last. Values from
 * attributes, rules and inline styles go through the same reading, which puts new ids in place of
 * the file's own; what can't be read is dropped without failing.
 */
import { CustomProperties } from './custom-properties.ts'
import { drawnFamilies } from './drawn-families.ts'
import { plainAttributes, styleAttributes, styleProperties, textElements } from './known-names.ts'
import { MatchingRules } from './matching-rules.ts'
import { NewIds } from './new-ids.ts'
import type { ParsedSvg } from './parse-svg.ts'
import type { StyledPlace } from './selectors.ts'
import { type Declaration, readDeclarations, StyleSheet } from './style-sheet.ts'
import { type DrawingNames, idIn, longestValue, readStyleValue } from './style-value.ts'
import { noStyle, type SvgElement } from './svg-element.ts'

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
  // The root gets no parent, and that is how `:root` in a selector recognizes it.
  return new Resolver(root, new StyleSheet(styleSheet), pictureOf).resolve(root, undefined)
}

class Resolver {
  readonly #ids: NewIds
  readonly #sheet: StyleSheet
  readonly #rules: MatchingRules
  /** as they are where `resolve` has got to */
  readonly #variables: CustomProperties
  readonly #names: DrawingNames
  readonly #pictureOf: (address: string) => InnerPicture | undefined

  constructor(
    root: SvgElement,
    sheet: StyleSheet,
    pictureOf: (address: string) => InnerPicture | undefined,
  ) {
    this.#ids = new NewIds(root)
    this.#sheet = sheet
    this.#rules = new MatchingRules(sheet)
    this.#variables = new CustomProperties(sheet.variables)
    // The map of variables is taken once, here, so it has to remain the same object while its
    // contents change during the walk.
    this.#names = { idOf: id => this.#ids.find(id), variables: this.#variables.values }
    this.#pictureOf = pictureOf
  }

  resolve(element: SvgElement, parent: StyledPlace | undefined): SvgElement {
    // The children are resolved within this call too, so they see the variables of this element.
    return this.#variables.within(() => {
      const classes = new Set(element.attributes.get('class')?.match(/\S+/g))
      const place = { element, classes, parent }
      // First, as it may set variables for all within.
      const style = this.#styleOf(place)
      // An image whose picture is refused stays in the tree, but without an address and at no
      // cost.
      const picture = element.name === 'image' ? this.#pictureIn(element) : undefined
      const attributes = this.#attributesOf(element)
      if (picture) attributes.set('href', picture.address)
      const children = element.children.map(child =>
        typeof child === 'string' ? child : this.resolve(child, place),
      )
      return { name: element.name, attributes, style, children, pictureCost: picture?.cost ?? 0 }
    })
  }

  #pictureIn({ attributes }: SvgElement): InnerPicture | undefined {
    const address = attributes.get('href')
    return address === undefined ? undefined : this.#pictureOf(address)
  }

  #attributesOf(element: SvgElement): Map<string, string> {
    const attributes = new Map<string, string>()
    const name = this.#ids.of(element)
    if (name !== undefined) attributes.set('id', name)
    for (const [key, value] of element.attributes) {
      if (plainAttributes.has(key)) {
        // Values of up to 10,000 characters pass; longer ones only where they hold points.
        if (value.length <= longestValue || holdsPoints(element, key)) attributes.set(key, value)
      } else if (styleAttributes.has(key)) {
        const known = this.#valueOf(key, value)
        if (known !== undefined) attributes.set(key, known)
      } else if (key === 'href' && element.name !== 'image' && element.name !== 'a') {
        // Kept only if it leads to an element of this drawing. Addresses of images are set by
        // `resolve`, and those of links are dropped.
        const id = idIn(value, this.#names)
        if (id !== undefined) attributes.set(key, `#${id}`)
      }
    }
    return attributes
  }

  #styleOf(place: StyledPlace): ReadonlyMap<string, string> {
    const own = place.element.attributes.get('style')
    if (own === undefined && this.#sheet.isEmpty) return noStyle
    // Inline declarations come after those of rules, so they win where both are equally important.
    const declarations = [
      ...this.#rules.find(place).flatMap(rule => rule.declarations),
      ...readDeclarations(own ?? ''),
    ]

    const style = new Map<string, string>()
    const isImportant = ({ isImportant }: Declaration) => isImportant
    // Important ones move to the end, each group keeping its order: "fill: red !important; fill:
    // blue" becomes blue, then red, and red stays.
    const ordered = declarations.some(isImportant)
      ? [...declarations.filter(one => !one.isImportant), ...declarations.filter(isImportant)]
      : declarations
    // First, as they also hold for the properties before them.
    for (const { property, value } of ordered) {
      if (property.startsWith('--')) this.#variables.set(property, value)
    }
    for (const { property, value } of ordered) {
      if (!styleProperties.has(property)) continue
      const known = this.#valueOf(property, value)
      // An unreadable or empty value leaves an earlier one of the same property in place.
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
}

/** Of an outline, or of each letter in a text. All else is read again whenever the element is used. */
function holdsPoints({ name }: SvgElement, key: string): boolean {
  return key === 'd' || key === 'points' || textElements.has(name)
}
