import { partition } from 'es-toolkit'
import { withoutCssComments } from '#common/without-css-comments.ts'
import { holdsOnScreen } from './media-condition.ts'
import { readStyle } from './page-style.ts'
import {
  type Asked,
  asksForOneAlone,
  bitsOf,
  classesOf,
  holdsInside,
  keysOf,
  mayMean,
  type PlacedElement,
  readSelector,
  type Selector,
  type SurroundedElement,
} from './selector.ts'

type Declarations = ReadonlyMap<string, string>

interface PageElement {
  readonly name: string
  readonly attributes: Readonly<Record<string, string>>
}

interface Rule extends Selector {
  readonly declarations: Declarations
  /** its place among all rules */
  readonly order: number
}

/** rules that may hold for an element: no page needs more, and each costs time */
const mostRules = 200

/** Looks and places that are remembered at a time. Only pages in which nearly each element has its own style have more. */
export const mostKept = 10_000

/** An element by what selectors ask for, among those around it. Elements that look alike share their place. */
export interface Place extends PlacedElement {
  readonly around: Place | undefined
  readonly look: Look
  readonly inside: Map<string, Place>
}

/** What all rules say that hold at some places */
interface Look {
  /** tells it from others */
  readonly key: string
  readonly declarations: Declarations
}

/** The rules that may hold for elements of one name, with the same classes and id */
interface Candidates {
  /** hold wherever the element stands */
  readonly always: readonly Rule[]
  /** ask for others around it, too */
  readonly inside: readonly Rule[]
}

/** The style sheets of a web page. Selectors that ask for more than names, classes and ids say nothing. */
export class StyleSheet {
  /** by what the last part of the selector asks for: ".total", "#sum", "td" or "" */
  readonly #rules = new Map<string, Rule[]>()
  readonly #candidates = new Map<string, Candidates>()
  readonly #looks = new Map<string, Look>()
  #outermost = new Map<string, Place>()
  #placeCount = 0
  /** by look and own style */
  readonly #known = new Map<string, Declarations>()
  #ruleCount = 0
  /** by the name of a kind of page, "" for all */
  readonly pages = new Map<string, Declarations>()

  add(css: string): void {
    const plain = withoutCssComments(css.replace(/<!--|-->/g, ''))
    // Of each open block around a rule, such as "@media print { … }": whether the rules in it count.
    const around: boolean[] = []
    for (const piece of plain.split('}')) {
      const starts = piece.split('{')
      const content = starts.pop()!
      const selectors = starts.pop()
      if (selectors === undefined) {
        around.pop()
        continue
      }
      for (const start of starts) around.push(around.at(-1) !== false && holdsOnScreen(start))
      if (around.at(-1) === false) continue
      const declarations = readStyle(content)
      // A statement such as "@import url(…);" may stand before them.
      const own = selectors.slice(selectors.lastIndexOf(';') + 1)
      for (const selector of own.toLowerCase().split(',')) {
        this.#addRule(selector.trim(), declarations)
      }
    }
    this.#candidates.clear()
  }

  /** `around` is the place of the element around it. */
  placeOf({ name, attributes }: PageElement, around?: Place): Place {
    // A place keeps its look: once there are more rules, the same element needs a new one.
    const key = `${this.#ruleCount} ${name}\n${attributes.class ?? ''}\n${attributes.id ?? ''}`
    const beside = around?.inside ?? this.#outermost
    const known = beside.get(key)
    if (known) return known
    if (++this.#placeCount > mostKept) {
      this.#placeCount = 0
      this.#outermost = new Map()
      beside.clear()
    }
    const id = attributes.id?.toLowerCase()
    const element = { name, classes: classesOf(attributes.class), id, around }
    const look = this.#lookAt(key, element)
    const bits = bitsOf(keysOf(element), around?.bits)
    const place = { ...element, bits, look, inside: new Map() }
    beside.set(key, place)
    return place
  }

  /** What all rules say of an element in this place, and its own style. */
  declarationsOf({ look }: Place, style = ''): Declarations {
    if (style === '') return look.declarations
    const key = `${look.key};${style}`
    const known = this.#known.get(key)
    if (known) return known
    const found = new Map(look.declarations)
    for (const [name, value] of readStyle(style)) found.set(name, value)
    return keep(this.#known, key, found)
  }

  #lookAt(key: string, element: SurroundedElement): Look {
    const { always, inside } = this.#candidatesFor(key, element)
    const held = inside.filter(rule => holdsInside(rule, element))
    const rules = held.length > 0 ? [...always, ...held].sort(byWeight) : always
    const name = rules.map(({ order }) => order).join(' ')
    const known = this.#looks.get(name)
    if (known) return known
    const declarations = new Map(rules.flatMap(rule => [...rule.declarations]))
    return keep(this.#looks, name, { key: name, declarations })
  }

  #candidatesFor(key: string, element: Asked): Candidates {
    const known = this.#candidates.get(key)
    if (known) return known
    const rules = ['', ...keysOf(element)]
      .flatMap(asked => this.#rules.get(asked) ?? [])
      .slice(0, mostRules)
      .filter(rule => mayMean(rule, element))
      .sort(byWeight)
    const [always, inside] = partition(rules, asksForOneAlone)
    return keep(this.#candidates, key, { always, inside })
  }

  #addRule(selector: string, declarations: Declarations): void {
    if (selector.startsWith('@')) {
      const [, page] = /^@page\s*([\w-]*)$/.exec(selector) ?? []
      if (page !== undefined) {
        this.pages.set(page, new Map([...(this.pages.get(page) ?? []), ...declarations]))
      }
      return
    }
    const read = readSelector(selector)
    if (!read) return
    const { key } = read
    const rules = this.#rules.get(key) ?? []
    if (rules.length >= mostRules) return
    rules.push({ ...read, declarations, order: this.#ruleCount++ })
    this.#rules.set(key, rules)
  }
}

/** The more a selector asks for, the later it counts, and of equal ones the one that stands later. */
const byWeight = (one: Rule, other: Rule) => one.weight - other.weight || one.order - other.order

function keep<Value>(known: Map<string, Value>, key: string, value: Value): Value {
  if (known.size >= mostKept) known.clear()
  known.set(key, value)
  return value
}
