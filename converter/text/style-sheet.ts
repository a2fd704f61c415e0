import { partition } from 'es-toolkit'
import { withoutCssComments } from '#common/without-css-comments.ts'
import { holdsOnScreen } from './media-condition.ts'
import { readStyle } from './page-style.ts'

type Declarations = ReadonlyMap<string, string>

interface PageElement {
  readonly name: string
  readonly attributes: Readonly<Record<string, string>>
}

interface Rule {
  /** of the element and those around it, such as `["table.grid", "td"]` */
  readonly parts: readonly Part[]
  /** of all parts but the last */
  readonly bitsAround: number
  readonly declarations: Declarations
  /** how much the selector asks for: its specificity */
  readonly weight: number
  /** its place among all rules */
  readonly order: number
}

interface Part {
  /** "" for any */
  readonly name: string
  readonly classes: readonly string[]
  readonly id: string | undefined
}

// No page needs more of these, and each costs time.

/** rules that may hold for an element */
const mostRules = 200
/** elements that a selector asks for */
const mostParts = 6
/** classes of an element */
const mostClasses = 50
/** elements around one that are looked at, from the nearest on */
const mostAround = 32

/** Looks and places that are remembered at a time. Only pages in which nearly each element has its own style have more. */
export const mostKept = 10_000

/** An element by what selectors ask for, among those around it. Elements that look alike share their place. */
export interface Place {
  readonly name: string
  readonly classes: readonly string[]
  readonly id: string | undefined
  readonly around: Place | undefined
  /** the bits of what selectors may ask for, by this element and those around it */
  readonly bits: number
  readonly look: Look
  readonly inside: Map<string, Place>
}

/** What selectors ask of an element */
type Asked = Pick<Place, 'name' | 'classes' | 'id'>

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
      for (const selector of selectors.toLowerCase().split(',')) {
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
    const element = { name, classes: classesOf(attributes.class), id }
    const look = this.#lookAt(key, element, around)
    const bits = bitsOf(keysOf(element), around?.bits)
    const place = { ...element, around, bits, look, inside: new Map() }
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

  #lookAt(key: string, element: Asked, around: Place | undefined): Look {
    const { always, inside } = this.#candidatesFor(key, element)
    const held = inside.filter(rule => holdsInside(rule, around))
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
      .filter(({ parts }) => isMeant(parts.at(-1)!, element))
      .sort(byWeight)
    const [always, inside] = partition(rules, ({ parts }) => parts.length === 1)
    return keep(this.#candidates, key, { always, inside })
  }

  #addRule(selector: string, declarations: Declarations): void {
    if (selector.startsWith('@')) {
      const [, page] = /^@page\s*([\w-]*)$/.exec(selector) ?? []
      if (page !== undefined) this.pages.set(page, declarations)
      return
    }
    // ">" counts as a space: "ul > li" also holds for items further inside.
    const texts = selector.split(/[\s>]+/)
    const parts = texts.length <= mostParts ? texts.map(readPart) : []
    const last = parts.at(-1)
    if (!last || !parts.every(part => part !== undefined)) return
    const key = keyOf(last)
    const rules = this.#rules.get(key) ?? []
    if (rules.length >= mostRules) return
    const weight = parts.reduce((sum, part) => sum + weightOf(part), 0)
    const bitsAround = bitsOf(parts.slice(0, -1).map(keyOf))
    rules.push({ parts, bitsAround, declarations, weight, order: this.#ruleCount++ })
    this.#rules.set(key, rules)
  }
}

/** The more a selector asks for, the later it counts, and of equal ones the one that stands later. */
const byWeight = (one: Rule, other: Rule) => one.weight - other.weight || one.order - other.order

const weightOf = ({ name, classes, id }: Part) =>
  (id ? 10_000 : 0) + 100 * classes.length + (name ? 1 : 0)

function readPart(text: string): Part | undefined {
  const [, name = '', others = ''] = /^(\*|[a-z][\w:\\-]*)?((?:[.#][\w-]+)*)$/.exec(text) ?? []
  if (name === '' && others === '') return undefined
  const asked = others.match(/[.#][\w-]+/g) ?? []
  return {
    name: name === '*' ? '' : name.replaceAll('\\', ''),
    classes: asked.filter(one => one.startsWith('.')).map(one => one.slice(1)),
    id: asked.find(one => one.startsWith('#'))?.slice(1),
  }
}

const classesOf = (text = ''): readonly string[] =>
  text.toLowerCase().split(/\s+/, mostClasses).filter(Boolean)

/** One of the things that a part of a selector asks for: the rarest */
const keyOf = ({ name, classes, id }: Part): string =>
  id ? `#${id}` : classes[0] ? `.${classes[0]}` : name

const keysOf = ({ name, classes, id }: Asked): string[] => [
  name,
  ...classes.map(one => `.${one}`),
  ...(id ? [`#${id}`] : []),
]

/** Each key has one of 31 bits, which some share. What lacks a bit has none of its keys. */
function bitsOf(keys: readonly string[], others = 0): number {
  let bits = others
  for (const key of keys) {
    let hash = 0
    for (let at = 0; at < key.length; at++) hash = (31 * hash + key.charCodeAt(at)) | 0
    if (key !== '') bits |= 1 << ((hash >>> 0) % 31)
  }
  return bits
}

function isMeant({ name, classes, id }: Part, element: Asked): boolean {
  if (name !== '' && name !== element.name) return false
  if (id !== undefined && id !== element.id) return false
  return classes.every(one => element.classes.includes(one))
}

/** Whether the elements that a selector asks for around its last one are there. */
function holdsInside({ parts, bitsAround }: Rule, around: Place | undefined): boolean {
  // Cheap, and enough for most selectors: they are made for other parts of the page.
  if (((around?.bits ?? 0) & bitsAround) !== bitsAround) return false
  let next = parts.length - 2
  let place = around
  for (let count = 0; place && next >= 0 && count < mostAround; count++) {
    if (isMeant(parts[next]!, place)) next--
    place = place.around
  }
  return next < 0
}

function keep<Value>(known: Map<string, Value>, key: string, value: Value): Value {
  if (known.size >= mostKept) known.clear()
  known.set(key, value)
  return value
}
