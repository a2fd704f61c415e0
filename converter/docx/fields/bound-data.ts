import { memoize } from 'es-toolkit'
import { isDefined } from '#common/is-defined.ts'
import { pushTo } from '#common/push-to.ts'
import { findRelated } from '../../container/find-related.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { withoutPrefix } from '../../xml/without-prefix.ts'
import { elements, wholeText, type XmlElement } from '../../xml/xml-element.ts'

/** One element on the way to the data, as "line[2]" in a path */
interface Step {
  readonly name: string
  /** from 1; all of that name where there is none */
  readonly place: number | undefined
}

function readStep(text: string): Step | undefined {
  const [, name, place] = /^([^@[\]()]+)(?:\[(\d+)\])?$/.exec(text) ?? []
  return name ? { name, place: place === undefined ? undefined : Number(place) } : undefined
}

/** Characters. Forms that people make have paths of some hundred. */
const longestPath = 1000

/** No form is filled in from more. */
const mostItems = 100

/** So many elements or letters are looked at in the time that it takes to make an element. */
export const looksPerElement = 20

interface Item {
  readonly id: string
  readonly root: XmlElement
}

/** The data that texts may be bound to. It is read when the first one is. */
export class BoundData {
  readonly #file: OfficePackage
  readonly #documentPart: string
  readonly #children = new WeakMap<XmlElement, ReadonlyMap<string, XmlElement[]>>()
  /** Any number of texts may be bound to all of the data. */
  readonly #textOf = memoize((element: XmlElement) => wholeText(element).trim())
  #items: readonly Item[] | undefined

  constructor(file: OfficePackage, documentPart: string) {
    this.#file = file
    this.#documentPart = documentPart
  }

  /** The path of a binding. Its prefixes are its own, and hardly ever tell two names apart. */
  static pathOf(binding: XmlElement['attributes']): string {
    return (binding['w:xpath'] ?? '').slice(0, longestPath).replace(/(^|[/@[\]])[^/@[\]:]+:/g, '$1')
  }

  /** The text of the element or attribute that a binding names. Undefined where there is none. */
  textAt(binding: XmlElement['attributes']): string | undefined {
    const path = BoundData.pathOf(binding)
    const slash = path.lastIndexOf('/@')
    const [found] = this.#find(binding, slash < 0 ? path : path.slice(0, slash))
    if (!found) return undefined
    if (slash < 0) return this.#textOf(found)
    const name = path.slice(slash + 2)
    const [, value] =
      Object.entries(found.attributes).find(([key]) => withoutPrefix(key) === name) ?? []
    return value
  }

  /** How many elements a binding names */
  countAt(binding: XmlElement['attributes']): number {
    return [...this.#find(binding, BoundData.pathOf(binding))].length
  }

  /** A generator, as long data may fill in many fields, and each of these takes only the first element. */
  *#find(binding: XmlElement['attributes'], path: string): Generator<XmlElement> {
    const steps = path.split('/').slice(1).map(readStep)
    const [first, ...others] = steps.filter(isDefined)
    if (!first || others.length < steps.length - 1) return
    // The document's own properties, such as its title, have no id.
    const id = binding['w:storeItemID']?.toLowerCase()
    this.#items ??= this.#read()
    const named = this.#items.filter(item => item.id === id)
    for (const { root } of named.length > 0 ? named : this.#items) {
      if (withoutPrefix(root.name) !== first.name) continue
      let isFound = false
      for (const element of this.#elementsAt(root, others)) {
        isFound = true
        yield element
      }
      if (isFound) return
    }
  }

  *#elementsAt(parent: XmlElement, steps: readonly Step[], at = 0): Generator<XmlElement> {
    const step = steps[at]
    if (!step) {
      yield parent
      return
    }
    const named = this.#childrenOf(parent).get(step.name) ?? []
    for (const child of step.place === undefined
      ? named
      : named.slice(step.place - 1, step.place)) {
      if (!this.#file.budget.affordElements(1 / looksPerElement)) return
      yield* this.#elementsAt(child, steps, at + 1)
    }
  }

  /** By name. Each row of a long table asks for another one of the same elements. */
  #childrenOf(parent: XmlElement): ReadonlyMap<string, XmlElement[]> {
    const known = this.#children.get(parent)
    if (known) return known
    const children = new Map<string, XmlElement[]>()
    for (const child of elements(parent)) pushTo(children, withoutPrefix(child.name), child)
    this.#children.set(parent, children)
    return children
  }

  #read(): Item[] {
    const own = [...this.#file.relationshipsOf('').values()]
    const beside = [...this.#file.relationshipsOf(this.#documentPart).values()]
    const parts = [
      ...own.filter(({ type }) => type === 'core-properties' || type === 'extended-properties'),
      ...beside.filter(({ type }) => type === 'customXml').slice(0, mostItems),
    ]
    return parts.flatMap(({ target, external }) => {
      const root = external ? undefined : this.#file.readXml(target)
      return root ? [{ id: this.#idOf(target), root }] : []
    })
  }

  #idOf(part: string): string {
    const properties = findRelated(this.#file.relationshipsOf(part), 'customXmlProps')
    const root = properties === undefined ? undefined : this.#file.readXml(properties)
    const [, id] =
      Object.entries(root?.attributes ?? {}).find(([key]) => withoutPrefix(key) === 'itemID') ?? []
    return (id ?? '').toLowerCase()
  }
}
