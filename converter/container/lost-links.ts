import type { Relationship } from './office-package.ts'
import { partKey } from './part-name.ts'

export type Links = ReadonlyMap<string, Relationship>

/** Elements that refer to another part by an id, and what kind of part that is */
const kindsByElement: ReadonlyMap<string, string> = new Map([
  ['blip', 'image'],
  ['svgBlip', 'image'],
  ['imagedata', 'image'],
  ['chart', 'chart'],
  ['drawing', 'drawing'],
  ['legacyDrawing', 'vmlDrawing'],
  ['tablePart', 'table'],
  ['headerReference', 'header'],
  ['footerReference', 'footer'],
  ['sldMasterId', 'slideMaster'],
  ['sldLayoutId', 'slideLayout'],
])
const kindsWithId: ReadonlySet<string> = new Set(kindsByElement.values())
const reference = /<(?:\w+:)?(\w+)\s(?:[^<>]*?\s)?r:(?:id|embed|pict)="([^"]*)"/g

/** In these folders, parts have other names than their kind. */
const kindsByFolder: ReadonlyMap<string, string> = new Map([
  ['media', 'image'],
  ['worksheets', 'worksheet'],
  ['chartsheets', 'chartsheet'],
  ['slides', 'slide'],
])

/** Others refer back to these, such as notes to their slide. So only what lies in one folder never refers to the same. */
const pages: ReadonlySet<string> = new Set(['slide', 'slideLayout', 'slideMaster'])

/** A document may have several of these, and names them in a list. */
const listedKinds: ReadonlySet<string> = new Set(['worksheet', 'chartsheet', 'slide'])

const partWithLinks =
  /^word\/[^/]+$|\/(?:worksheets|drawings|slides|slideLayouts|slideMasters)\/[^/]+$/i

/** Whether the part is of a kind that mostly has links. */
export const mayHaveLinks = (part: string): boolean => partWithLinks.test(part)

const byNumber = new Intl.Collator('en', { numeric: true })

interface Part {
  readonly name: string
  /** the folders of those that refer to it */
  readonly sources: Set<string>
}

/**
 * Finds the links that damage has taken. They led to the parts that nobody refers to any more, and the text that had them
 * tells how many there were of each kind. Programs number parts in the order in which these are referred to: of 760 files,
 * five had another one.
 */
export class LostLinks {
  /** by kind, in the order of their numbers */
  readonly #parts = new Map<string, Part[]>()
  /** whether there are parts, other than pages, that a text named by an id which leads nowhere now */
  readonly #hasLooseWithId: boolean

  constructor(names: readonly string[], linksOf: (part: string) => Links) {
    const byKey = new Map<string, Part>()
    for (const name of [...names].sort(byNumber.compare)) {
      const part: Part = { name, sources: new Set() }
      byKey.set(partKey(name), part)
      const kind = kindOf(name)
      const others = this.#parts.get(kind)
      if (others) others.push(part)
      else this.#parts.set(kind, [part])
    }
    for (const source of ['', ...names]) {
      for (const { target, external } of linksOf(source).values()) {
        if (!external) byKey.get(partKey(target))?.sources.add(folderOf(source))
      }
    }
    this.#hasLooseWithId = [...kindsWithId].some(
      kind => !pages.has(kind) && this.#findFree(kind).length > 0,
    )
  }

  /** What is left of a part's links, and those that are found. Where it isn't sure which is which, they stay lost. */
  complete(part: string, left: Links, readText: () => string): Links {
    const mayHaveLost = kindOf(part) === 'slideMaster' || this.#hasLooseWithId
    return mayHaveLost ? this.#findNamed(part, left, readText()) : left
  }

  /** The same for the document itself, which knows its sheets, styles and the like by their kind. */
  completeDocument(part: string, left: Links, text: string): Links {
    const links = this.#findNamed(part, left, text)
    const known = new Set(Array.from(links.values(), ({ type }) => type))
    const folder = folderOf(part)
    for (const kind of this.#parts.keys()) {
      if (kindsWithId.has(kind) || (known.has(kind) && !listedKinds.has(kind))) continue
      for (const { name } of this.#findFree(kind, folder)) {
        // No id has a slash in it.
        if (name.startsWith(`${folder}/`)) links.set(name, linkTo(name, kind))
      }
    }
    return links
  }

  #findNamed(part: string, left: Links, text: string): Map<string, Relationship> {
    const links = new Map(left)
    for (const [kind, ids] of listReferences(text)) {
      const lost = [...ids].filter(id => !left.has(id))
      const targets = this.#findFree(kind, folderOf(part))
      if (lost.length !== targets.length) continue
      for (const [at, id] of lost.entries()) links.set(id, linkTo(targets[at]!.name, kind))
    }
    return links
  }

  /** The parts of this kind that nobody refers to who might share them with those in the folder. */
  #findFree(kind: string, folder = ''): Part[] {
    const isPage = pages.has(kind)
    return (this.#parts.get(kind) ?? []).filter(
      ({ sources }) => sources.size === 0 || (isPage && !sources.has(folder)),
    )
  }
}

const linkTo = (target: string, type: string): Relationship => ({ type, target, external: false })

const folderOf = (part: string): string => part.slice(0, Math.max(0, part.lastIndexOf('/')))

function kindOf(part: string): string {
  const [name = '', folder = ''] = part.split('/').reverse()
  return kindsByFolder.get(folder.toLowerCase()) ?? /^[a-z]*/i.exec(name)![0]
}

/** By kind, the ids by which a text refers to other parts, in their order */
function listReferences(text: string): Map<string, Set<string>> {
  const references = new Map<string, Set<string>>()
  for (const [, element, id] of text.matchAll(reference)) {
    const kind = kindsByElement.get(element!)
    if (kind) references.set(kind, (references.get(kind) ?? new Set()).add(id!))
  }
  return references
}
