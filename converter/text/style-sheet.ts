import { partition } from 'es-toolkit'
import { isDefined } from '#common/is-defined.ts'
import { withoutCssComments } from '#common/without-css-comments.ts'
import { holdsOnScreen } from './media-condition.ts'
import { readStyle } from './page-style.ts'

type Declarations = ReadonlyMap<string, string>

interface PageElement {
  readonly name: string
  readonly attributes: Readonly<Record<string, string>>
}

interface Rule {
  /**
   * Of the element and those around it, from the outermost on. Parts of a chain stand directly in each other: "table.grid
   * tr > td" has the chains `["table.grid"]` and `["tr", "td"]`.
   */
  readonly chains: readonly Chain[]
  /** of all parts but the last */
  readonly bitsAround: number
  readonly declarations: Declarations
  /** how much the selector asks for: its specificity */
  readonly weight: number
  /** its place among all rules */
  readonly order: number
}

type Chain = readonly Part[]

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
type PlacedElement = Asked & Pick<Place, 'around'>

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

  #lookAt(key: string, element: PlacedElement): Look {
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
      .filter(({ chains }) => isMeant(chains.at(-1)!.at(-1)!, element))
      .sort(byWeight)
    const [always, inside] = partition(
      rules,
      ({ chains }) => chains.length === 1 && chains[0]!.length === 1,
    )
    return keep(this.#candidates, key, { always, inside })
  }

  #addRule(selector: string, declarations: Declarations): void {
    if (selector.startsWith('@')) {
      const [, page] = /^@page\s*([\w-]*)$/.exec(selector) ?? []
      if (page !== undefined) this.pages.set(page, declarations)
      return
    }
    const chains = readChains(selector)
    const parts = chains?.flat() ?? []
    const last = parts.at(-1)
    if (!chains || !last) return
    const key = keyOf(last)
    const rules = this.#rules.get(key) ?? []
    if (rules.length >= mostRules) return
    const weight = parts.reduce((sum, part) => sum + weightOf(part), 0)
    const bitsAround = bitsOf(parts.slice(0, -1).map(keyOf))
    rules.push({ chains, bitsAround, declarations, weight, order: this.#ruleCount++ })
    this.#rules.set(key, rules)
  }
}

/** The more a selector asks for, the later it counts, and of equal ones the one that stands later. */
const byWeight = (one: Rule, other: Rule) => one.weight - other.weight || one.order - other.order

const weightOf = ({ name, classes, id }: Part) =>
  (id ? 10_000 : 0) + 100 * classes.length + (name ? 1 : 0)

/** Undefined for a selector that asks for other things than parts do, or for too many of them. */
function readChains(selector: string): readonly Chain[] | undefined {
  const tight = selector.split('>').map(text => text.trim())
  const texts = tight.join('>').split(/\s+/, mostParts + 1)
  const chains = texts.map(text => text.split('>', mostParts + 1))
  if (chains.flat().length > mostParts) return undefined
  const read = chains.map(chain => chain.map(readPart).filter(isDefined))
  return read.flat().length === chains.flat().length ? read : undefined
}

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
function holdsInside({ chains, bitsAround }: Rule, element: PlacedElement): boolean {
  // Cheap, and enough for most selectors: they are made for other parts of the page.
  if (((element.around?.bits ?? 0) & bitsAround) !== bitsAround) return false
  const own = chains.at(-1)!
  if (!isChainAt(own, element)) return false
  let next = chains.length - 2
  let place = outwards(element, own.length)
  for (let count = 0; place && next >= 0 && count < mostAround; count++) {
    const chain = chains[next]!
    const isThere = isChainAt(chain, place)
    if (isThere) next--
    place = outwards(place, isThere ? chain.length : 1)
  }
  return next < 0
}

/** Whether the last part of a chain is the element, and the others stand directly around it. */
function isChainAt(chain: Chain, element: PlacedElement): boolean {
  let place: PlacedElement | undefined = element
  for (let index = chain.length - 1; index >= 0; index--) {
    if (!place || !isMeant(chain[index]!, place)) return false
    place = place.around
  }
  return true
}

function outwards(element: PlacedElement, steps: number): PlacedElement | undefined {
  let place: PlacedElement | undefined = element
  for (let step = 0; place && step < steps; step++) place = place.around
  return place
}

function keep<Value>(known: Map<string, Value>, key: string, value: Value): Value {
  if (known.size >= mostKept) known.clear()
  known.set(key, value)
  return value
}
