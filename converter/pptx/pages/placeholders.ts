import { localChild, localName } from '../../xml/local-name.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { DeckPage } from './deck-page.ts'

/** What kind of frame a shape fills, and which one of that kind. */
export interface Placeholder {
  readonly type: string
  readonly index: string
}

/** The part of a shape that holds its name, links and whether it is a placeholder. */
export function shapeNames(shape: XmlElement): XmlElement | undefined {
  return elements(shape).find(child => /^nv.*Pr$/.test(localName(child)))
}

export function placeholderOf(shape: XmlElement): Placeholder | undefined {
  // Where a damaged file never closes the element around `nvPr`, the parser leaves `nvPr` beside it.
  const own = localChild(shapeNames(shape), 'nvPr') ?? localChild(shape, 'nvPr')
  const found = localChild(own, 'ph')?.attributes
  return found && { type: found.type ?? 'obj', index: found.idx ?? noIndex }
}

const noIndex = '0'
/** -1 as an unsigned number: the placeholder takes after no frame of the layout. */
const ofNone = '4294967295'

/** Like `placeholderOf`, but a shape that only names its index has the type of the layout's frame with that index. */
export function placeholderOn(page: DeckPage, shape: XmlElement): Placeholder | undefined {
  const own = placeholderOf(shape)
  const namesOnlyIndex = own?.type === 'obj' && own.index !== noIndex && own.index !== ofNone
  if (!namesOnlyIndex || !page.base) return own
  const model = placeholdersOn(page.base).find(one => one.placeholder.index === own.index)
  return model && familyOf(model.placeholder) !== 'body' ? model.placeholder : own
}

export type Family = 'title' | 'date' | 'footer' | 'number' | 'body'

const families: ReadonlyMap<string, Family> = new Map([
  ['title', 'title'],
  ['ctrTitle', 'title'],
  ['dt', 'date'],
  ['ftr', 'footer'],
  ['hdr', 'footer'],
  ['sldNum', 'number'],
])

export type HolderKind = 'title' | 'sub_title' | 'body' | 'page_number' | 'date_time'

/** The engine's frames for placeholders. What is in others, such as footers, stands in ordinary boxes. */
const holderKinds: ReadonlyMap<string, HolderKind> = new Map([
  ['title', 'title'],
  ['ctrTitle', 'title'],
  ['subTitle', 'sub_title'],
  ['body', 'body'],
  ['obj', 'body'],
  ['sldNum', 'page_number'],
  ['dt', 'date_time'],
])

export const holderKindOf = ({ type }: Placeholder): HolderKind | undefined => holderKinds.get(type)

/** Frames for any kind of content, such as texts, charts and pictures, inherit from the master's body. */
export const familyOf = ({ type }: Placeholder): Family => families.get(type) ?? 'body'

/** A shape and the page whose parts it refers to */
export interface Model {
  readonly shape: XmlElement
  readonly page: DeckPage
}

/**
 * The shapes that a placeholder takes after, the nearest first: that of the layout, then that of the
 * master. They go by their index, as a layout may have several frames of a kind.
 * @param hasOwnPlace whether the shape itself says where it stands
 */
export function findModels(
  placeholder: Placeholder,
  page: DeckPage,
  hasOwnPlace: boolean,
): Model[] {
  const models: Model[] = []
  let sought = placeholder
  for (let base = page.base; base; base = base.base) {
    const found = findCounterpart(sought, base, hasOwnPlace)
    if (!found) continue
    models.push({ shape: found.shape, page: base })
    sought = found.placeholder
  }
  return models
}

/**
 * The frame on a layout or master that a placeholder takes after. A master has one frame of each family. On a layout it is
 * the frame with the same index, else any of the family, but for bodies, of which a layout may have several: for them it is
 * one of the same type. Undefined for a body that takes after the master alone.
 */
function findCounterpart(sought: Placeholder, page: DeckPage, hasOwnPlace: boolean) {
  const family = familyOf(sought)
  const candidates = placeholdersOn(page).filter(one => familyOf(one.placeholder) === family)
  const [first] = candidates
  if (page.level === 'master') return first
  const isPlacedBody = family === 'body' && hasOwnPlace
  if (isPlacedBody && sought.index === ofNone) return undefined
  const numbered = candidates.find(({ placeholder }) => placeholder.index === sought.index)
  if (numbered || family !== 'body') return numbered ?? first
  // No frame has its index: the shape was made for another layout, and looks as the master has it.
  if (isPlacedBody && sought.index !== noIndex && isPlainBody(sought)) return undefined
  return candidates.find(({ placeholder }) => placeholder.type === sought.type)
}

const isPlainBody = ({ type }: Placeholder): boolean => type === 'body' || type === 'obj'

interface PlacedPlaceholder {
  readonly shape: XmlElement
  readonly placeholder: Placeholder
}

/** Layouts have some ten. The number is bounded, as each text looks for its own among all. */
const mostPlaceholders = 200

const knownPlaceholders = new WeakMap<XmlElement, readonly PlacedPlaceholder[]>()

export function placeholdersOn({ xml }: DeckPage): readonly PlacedPlaceholder[] {
  let found = knownPlaceholders.get(xml)
  if (!found) {
    const tree = childElement(childElement(xml, 'p:cSld'), 'p:spTree')
    found = (tree ? elements(tree) : []).flatMap(shape => {
      const placeholder = placeholderOf(shape)
      return placeholder ? [{ shape, placeholder }] : []
    })
    found = found.slice(0, mostPlaceholders)
    knownPlaceholders.set(xml, found)
  }
  return found
}
