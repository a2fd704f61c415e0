import { Parser } from 'htmlparser2'
import { knownElements, textElements } from './known-names.ts'
import { Label } from './label.ts'
import {
  attributesOf,
  outermostPrefixes,
  type Prefixes,
  prefixesWithin,
  splitName,
} from './prefixes.ts'
import { noStyle, type SvgElement } from './svg-element.ts'

/** How deep elements may stand in each other: browsers follow them by recursion. */
export const maximalDepth = 200
const maximalElementCount = 500_000
const maximalAttributeCount = 1000

/** A drawing as it stands in the file, of which only known elements are left. */
export interface ParsedSvg {
  readonly root: SvgElement
  /** all style sheets of the drawing, one after the other */
  readonly styleSheet: string
}

/** Undefined for texts that hold no drawing. Throws when one is beyond all measure. */
export function parseSvg(text: string): ParsedSvg | undefined {
  const reader = new SvgReader()
  const parser = new Parser(reader, { xmlMode: true })
  parser.write(text)
  parser.end()
  return reader.root && { root: reader.root, styleSheet: reader.styleSheet }
}

interface OpenElement {
  readonly name: string
  readonly children: (SvgElement | string)[]
  readonly prefixes: Prefixes
  readonly showsText: boolean
}

class SvgReader {
  root: SvgElement | undefined
  styleSheet = ''
  readonly #open: OpenElement[] = []
  /** how many elements are open within one that is left out, with that one */
  #leftOut = 0
  #isStyle = false
  /** the part of a web page that is left out, if it is one */
  #label: Label | undefined
  #elementCount = 0
  #attributeCount = 0

  onopentag(tag: string, given: Readonly<Record<string, string>>): void {
    this.#attributeCount = 0
    if (this.#leftOut > 0) {
      this.#leftOut += 1
      this.#label?.openTag(splitName(tag)[1])
      return
    }
    const outer = this.#open.at(-1)
    const prefixes = prefixesWithin(outer?.prefixes ?? outermostPrefixes, given)
    const [prefix, name] = splitName(tag)
    const isSvg = prefixes.get(prefix) === 'svg'
    this.#isStyle = isSvg && name === 'style' && isForScreens(given)
    const isPlain = isSvg && given.requiredExtensions === undefined
    // Only the first drawing of a file is read.
    const isExpected = outer !== undefined || (name === 'svg' && this.root === undefined)
    const attributes = attributesOf(given, prefixes)
    if (isPlain && isExpected && knownElements.has(name)) {
      this.#addElement(name, attributes, prefixes)
      return
    }
    this.#leftOut = 1
    const isPage = isPlain && name === 'foreignObject'
    // A switch has a text of its own for those who don't show the page.
    if (isPage && outer && outer.name !== 'switch') this.#label = new Label(attributes)
  }

  #addElement(name: string, attributes: ReadonlyMap<string, string>, prefixes: Prefixes): void {
    this.#elementCount += 1
    if (this.#open.length >= maximalDepth || this.#elementCount > maximalElementCount) {
      throw new Error('The drawing has too many elements, or too deep ones.')
    }
    const outer = this.#open.at(-1)
    const children: OpenElement['children'] = []
    const showsText = textElements.has(name) || (name === 'a' && outer?.showsText === true)
    const element = { name, attributes, style: noStyle, children, pictureCost: 0 }
    outer?.children.push(element)
    this.root ??= element
    this.#open.push({ name, children, prefixes, showsText })
  }

  /** A few million of them take the parser half a minute. */
  onattribute(): void {
    this.#attributeCount += 1
    if (this.#attributeCount > maximalAttributeCount) {
      throw new Error('An element of the drawing has too many attributes.')
    }
  }

  ontext(text: string): void {
    if (this.#isStyle) this.styleSheet += text
    else if (this.#label) this.#label.addText(text)
    else if (this.#leftOut === 0 && this.#open.at(-1)?.showsText) {
      this.#open.at(-1)!.children.push(text)
    }
  }

  onclosetag(): void {
    if (this.#isStyle) this.styleSheet += '\n'
    this.#isStyle = false
    if (this.#leftOut === 0) {
      this.#open.pop()
      return
    }
    this.#leftOut -= 1
    if (this.#leftOut > 0 || !this.#label) return
    const text = this.#label.asText()
    if (text) this.#open.at(-1)!.children.push(text)
    this.#label = undefined
  }
}

function isForScreens({ type = '', media = '' }: Readonly<Record<string, string>>): boolean {
  return /^(?:text\/css)?$/i.test(type.trim()) && /^(?:all|screen)?$/i.test(media.trim())
}
