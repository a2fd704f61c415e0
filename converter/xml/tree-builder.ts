import type { ReadingBudget } from '../container/reading-budget.ts'
import { type KnownTag, NameScope } from './name-scope.ts'
import { newAttributes } from './new-attributes.ts'
import type { XmlElement } from './xml-element.ts'

/** Readers walk the tree by recursion; no program nests this deep. What lies deeper stays out of the tree. */
const maximalDepth = 256
/** Elements. Each takes some 150 bytes. */
const maximalCount = 3_000_000
/** The budget is asked for so many elements together. */
const countedAtOnce = 4096
/** Of one element. A few million take the parser half a minute. */
const maximalAttributeCount = 1000

/** Elements that have words and other elements side by side. */
const runningText = new Set(['text:p', 'text:h', 'text:span', 'text:a'])

/**
 * Gets each element as it ends, with the open ones around it from the root on, whose children aren't there
 * yet. Those for which it gives true are left out of the tree.
 */
export type ElementTaker = (element: XmlElement, around: readonly XmlElement[]) => boolean

const noAttributes: Record<string, string> = Object.freeze(newAttributes())
const noChildren: XmlElement['children'] = Object.freeze([])

interface OpenElement {
  readonly name: string
  readonly attributes: Readonly<Record<string, string>>
  children: XmlElement['children']
}

/** Makes elements of the tags and texts of an XML text. */
export class TreeBuilder {
  /** Set by whoever has seen enough: `scanXml` reads no further then. */
  isFull = false
  readonly #open: OpenElement[] = []
  readonly #tags: string[] = []
  /** the scope around each open element */
  readonly #scopes: NameScope[] = []
  /**
   * The children of all open elements, in a row. Each element cuts out its own when it closes: an
   * array that grows by pushing takes room for 17 entries, and most elements have one or none.
   */
  readonly #children: (XmlElement | string)[] = []
  readonly #firstChild: number[] = []
  #childCount = 0
  #root: XmlElement | undefined
  #scope = NameScope.outermost()
  #text = ''
  #elementCount = 0
  #attributeCount = 0
  readonly #budget: ReadingBudget
  readonly #take: ElementTaker | undefined

  constructor(budget: ReadingBudget, take: ElementTaker | undefined) {
    this.#budget = budget
    this.#take = take
  }

  /** The names of what is open, from the root on, as the text has them. */
  get openTags(): readonly string[] {
    return this.#tags
  }

  /** `text` is the whole tag as it is written. It is given where the same one may come again, for `openKnown`. */
  open(tag: string, given: Record<string, string>, text?: string): void {
    const scope = this.#scope.inside(given)
    const known = {
      tag,
      name: scope.elementName(tag),
      attributes: attributesIn(scope, given),
      scope,
    }
    if (text !== undefined) this.#scope.remember(text, known)
    this.#openTag(known)
  }

  /** Opens an element whose tag was met before. False when it wasn't. */
  openKnown(text: string): boolean {
    const known = this.#scope.recall(text)
    if (!known) return false
    this.#openTag(known)
    return true
  }

  #openTag({ tag, name, attributes, scope }: KnownTag): void {
    if (++this.#elementCount > maximalCount) throw new Error('The XML text has too many elements.')
    if (this.#elementCount % countedAtOnce === 0) this.#budget.addElements(countedAtOnce)
    // Text outside of the root element, or in one that lies too deep, is left out.
    if (this.#open.length === 0 || this.#tags.length > maximalDepth) this.#text = ''
    if (this.#text !== '') this.#keepText(runningText.has(this.#open.at(-1)?.name ?? ''))
    this.#attributeCount = 0
    this.#tags.push(tag)
    if (this.#open.length >= maximalDepth) return
    this.#scopes.push(this.#scope)
    this.#scope = scope
    this.#firstChild.push(this.#childCount)
    this.#open.push({ name, attributes, children: noChildren })
  }

  countAttribute(): void {
    this.#attributeCount += 1
    if (this.#attributeCount > maximalAttributeCount) {
      throw new Error('An element has too many attributes.')
    }
  }

  close(): void {
    this.#tags.pop()
    // The element lies too deep: it has a tag, but isn't in the tree.
    if (this.#tags.length >= this.#open.length) {
      this.#text = ''
      return
    }
    const element = this.#open.pop()!
    const first = this.#firstChild.pop()!
    if (this.#text !== '') {
      this.#keepText(this.#childCount === first || runningText.has(element.name))
    }
    if (this.#childCount > first) {
      element.children = this.#children.slice(first, this.#childCount)
      this.#childCount = first
    }
    this.#scope = this.#scopes.pop()!
    if (this.#take?.(element, this.#open)) return
    if (this.#open.length > 0) this.#children[this.#childCount++] = element
    else this.#root ??= element
  }

  /** Called for each stretch between entities. */
  addText(text: string): void {
    this.#text += text
  }

  /** A document type that declares nothing itself does no harm: nobody fetches what it refers to. */
  checkInstruction(name: string, text: string): void {
    if (name.toUpperCase() === '!DOCTYPE' && text.includes('['))
      throw new Error('The XML text declares entities.')
  }

  finish(): XmlElement {
    if (this.#open.length > 0) {
      console.warn('An XML text is cut short.')
      // Of its last words, more may be missing.
      this.#text = ''
    }
    return this.closeAll()
  }

  /** For a text that isn't read to its end. */
  closeAll(): XmlElement {
    while (this.#tags.length > 0) this.close()
    if (!this.#root) throw new Error('The XML text holds no element.')
    this.#budget.addElements(this.#elementCount % countedAtOnce)
    return this.#root
  }

  /** White space counts only as an element's whole content, and in running text. */
  #keepText(countsAlways: boolean): void {
    if (countsAlways || /[^ \t\n]/.test(this.#text)) {
      this.#children[this.#childCount++] = this.#text
    }
    this.#text = ''
  }
}

function attributesIn(
  scope: NameScope,
  given: Readonly<Record<string, string>>,
): Readonly<Record<string, string>> {
  let attributes: Record<string, string> | undefined
  for (const name in given) {
    if (name.startsWith('xmlns')) continue
    attributes ??= newAttributes()
    // What an alternative requires is told by prefixes, which are the file's own.
    attributes[scope.attributeName(name)] =
      name === 'Requires' ? scope.withUsualPrefixes(given[name]!) : given[name]!
  }
  return attributes ?? noAttributes
}
