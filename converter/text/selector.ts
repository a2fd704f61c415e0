import { isDefined } from '#common/is-defined.ts'

/** What a rule of a web page holds for: names, classes and ids of an element and of those around it. */
export interface Selector {
  /**
   * Of the element and those around it, from the outermost on. Parts of a chain stand directly in each other: "table.grid
   * tr > td" has the chains `["table.grid"]` and `["tr", "td"]`.
   */
  readonly chains: readonly Chain[]
  /** the rarest thing that the last part asks for: ".total", "#sum", "td" or "" */
  readonly key: string
  /** of all parts but the last, as `bitsOf` gives them */
  readonly bitsAround: number
  /** how much it asks for: its specificity */
  readonly weight: number
}

type Chain = readonly Part[]

interface Part {
  /** "" for any */
  readonly name: string
  readonly classes: readonly string[]
  readonly id: string | undefined
}

/** What selectors ask of an element */
export interface Asked {
  readonly name: string
  readonly classes: readonly string[]
  readonly id: string | undefined
}

export interface SurroundedElement extends Asked {
  readonly around: PlacedElement | undefined
}

export interface PlacedElement extends SurroundedElement {
  /** the bits of what selectors may ask for, by this element and those around it */
  readonly bits: number
}

// No page needs more of these, and each costs time.

/** elements that a selector asks for */
const mostParts = 6
/** classes of an element */
const mostClasses = 50
/** elements around one that are looked at, from the nearest on */
const mostAround = 32

/** Undefined for a selector that asks for more than names, classes and ids. */
export function readSelector(text: string): Selector | undefined {
  const chains = readChains(text)
  const parts = chains?.flat() ?? []
  const last = parts.at(-1)
  if (!chains || !last) return undefined
  return {
    chains,
    key: keyOf(last),
    bitsAround: bitsOf(parts.slice(0, -1).map(keyOf)),
    weight: parts.reduce((sum, part) => sum + weightOf(part), 0),
  }
}

/** Whether the selector is for such elements, wherever they stand. */
export const mayMean = ({ chains }: Selector, element: Asked): boolean =>
  isMeant(chains.at(-1)!.at(-1)!, element)

/** Whether it asks for nothing around its element. */
export const asksForOneAlone = ({ chains }: Selector): boolean =>
  chains.length === 1 && chains[0]!.length === 1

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

export const classesOf = (text = ''): readonly string[] =>
  text.toLowerCase().split(/\s+/, mostClasses).filter(Boolean)

/** One of the things that a part of a selector asks for: the rarest */
const keyOf = ({ name, classes, id }: Part): string =>
  id ? `#${id}` : classes[0] ? `.${classes[0]}` : name

export const keysOf = ({ name, classes, id }: Asked): string[] => [
  name,
  ...classes.map(one => `.${one}`),
  ...(id ? [`#${id}`] : []),
]

/** Each key has one of 31 bits, which some share. What lacks a bit has none of its keys. */
export function bitsOf(keys: readonly string[], others = 0): number {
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
export function holdsInside({ chains, bitsAround }: Selector, element: SurroundedElement): boolean {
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
function isChainAt(chain: Chain, element: SurroundedElement): boolean {
  let place: SurroundedElement | undefined = element
  for (let index = chain.length - 1; index >= 0; index--) {
    if (!place || !isMeant(chain[index]!, place)) return false
    place = place.around
  }
  return true
}

function outwards(element: SurroundedElement, steps: number): SurroundedElement | undefined {
  let place: SurroundedElement | undefined = element
  for (let step = 0; place && step < steps; step++) place = place.around
  return place
}
