import type { SvgElement } from './svg-element.ts'

/** What a selector asks of one element. */
export interface Compound {
  readonly name: string | undefined
  readonly id: string | undefined
  readonly classes: readonly string[]
  readonly isRoot: boolean
}

export interface Selector {
  readonly last: Compound
  /** what must stand around it, from the inside out */
  readonly around: readonly { readonly compound: Compound; readonly isParent: boolean }[]
  /** greater than that of another one where it counts more */
  readonly specificity: number
}

/** elements that it names, each within the one before */
const longestSelector = 8
const compoundPattern = /^(\*|[\w-]+)?((?:[#.][\w\u0080-\uffff-]+|:root)*)$/

/**
 * Undefined for selectors that no drawing program writes, and for those of states that a drawing standing
 * still doesn't have.
 */
export function parseSelector(text: string): Selector | undefined {
  const parts = text.trim().replace(/>\s*/g, ' >').split(/\s+/)
  if (parts.length > longestSelector) return undefined
  const compounds: Compound[] = []
  for (const part of parts) {
    const compound = parseCompound(part.replace(/^>/, ''))
    if (!compound) return undefined
    compounds.push(compound)
  }
  const around = compounds
    .slice(0, -1)
    .map((compound, index) => ({ compound, isParent: parts[index + 1]!.startsWith('>') }))
    .reverse()
  const specificity = compounds.reduce((sum, compound) => sum + specificityOf(compound), 0)
  return { last: compounds.at(-1)!, around, specificity }
}

function parseCompound(text: string): Compound | undefined {
  const [, name, rest = ''] = (text && compoundPattern.exec(text)) || []
  if (name === undefined && rest === '') return undefined
  const conditions: readonly string[] = rest.match(/[#.:][^#.:]+/g) ?? []
  return {
    name: name === '*' ? undefined : name,
    id: conditions.findLast(one => one.startsWith('#'))?.slice(1),
    classes: conditions.filter(one => one.startsWith('.')).map(one => one.slice(1)),
    isRoot: conditions.includes(':root'),
  }
}

/** An id counts more than classes, and a class more than names. */
function specificityOf({ name, id, classes, isRoot }: Compound): number {
  return (id ? 10_000 : 0) + (classes.length + (isRoot ? 1 : 0)) * 100 + (name ? 1 : 0)
}

/** An element with all that its selectors are compared with. */
export interface StyledPlace {
  readonly element: SvgElement
  readonly classes: ReadonlySet<string>
  readonly parent: StyledPlace | undefined
}

export function matches({ last, around }: Selector, place: StyledPlace): boolean {
  return isLike(last, place) && standsWithin(around, 0, place.parent) === true
}

/**
 * Undefined when nothing further out can do, either: the nearest element that fits leaves the most room for
 * the others, so only parents are worth a second try.
 */
function standsWithin(
  around: Selector['around'],
  at: number,
  outer: StyledPlace | undefined,
): boolean | undefined {
  const next = around[at]
  if (!next) return true
  for (let place = outer; place; place = place.parent) {
    if (isLike(next.compound, place)) {
      const isFound = standsWithin(around, at + 1, place.parent)
      if (isFound !== false) return isFound
    }
    if (next.isParent) return false
  }
  return undefined
}

function isLike(
  { name, id, classes, isRoot }: Compound,
  { element, classes: own, parent }: StyledPlace,
): boolean {
  return (
    (name === undefined || name === element.name) &&
    (id === undefined || id === element.attributes.get('id')) &&
    (!isRoot || parent === undefined) &&
    classes.every(one => own.has(one))
  )
}
