import { LostLayouts } from './lost-layouts.ts'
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
  ['pivotCacheDefinition', 'pivotCacheRecords'],
  ['rel', 'image'],
  ['altChunk', 'aFChunk'],
])
/** One element refers to most parts of a diagram. */
const kindsByAttribute: ReadonlyMap<string, string> = new Map([
  ['r:dm', 'diagramData'],
  ['r:lo', 'diagramLayout'],
  ['r:qs', 'diagramQuickStyle'],
  ['r:cs', 'diagramColors'],
])
/** The last one, whose id stands in the data. It is one of the page's own all the same. */
const drawnDiagram = 'diagramDrawing'
const kindsWithId: ReadonlySet<string> = new Set([
  ...kindsByElement.values(),
  ...kindsByAttribute.values(),
  drawnDiagram,
])
const reference = /<(?:\w+:)?(\w+)\s(?:[^<>]*?\s)?(?:r:(?:id|embed|pict)|o:relid)="([^"]*)"/g
const partOfDiagram = /\s(r:dm|r:lo|r:qs|r:cs)="([^"]*)"/g
const drawnReference = /\srelId="([^"]*)"/g

/** In these folders, parts have other names than their kind. */
const kindsByFolder: ReadonlyMap<string, string> = new Map([
  ['media', 'image'],
  ['worksheets', 'worksheet'],
  ['chartsheets', 'chartsheet'],
  ['slides', 'slide'],
])
const kindsByName: ReadonlyMap<string, string> = new Map([
  // Some programs keep all parts in one folder.
  ['sheet', 'worksheet'],
  ['comment', 'comments'],
  ['commentsDrawing', 'vmlDrawing'],
  ['afchunk', 'aFChunk'],
  ['metadata', 'sheetMetadata'],
  ['rdrichvalue', 'rdRichValue'],
  ['rdrichvaluestructure', 'rdRichValueStructure'],
])
/** Films, sounds and the originals of changed pictures lie among the pictures. */
const noPicture = /\.(?:mp[34g]|m4[av]|mpe?g|wm[av]|wav|avi|mov|aiff?|wdp)$/i
/** Here, they are named after the last word of their kind. */
const diagramFolder = 'diagrams'

/** Others refer back to these, such as notes to their slide. So only what lies in one folder never refers to the same. */
const pages: ReadonlySet<string> = new Set(['slide', 'slideLayout', 'slideMaster'])

/** Parts without an id in the text of the one that refers to them, and what shows there that it does */
const signs: readonly (readonly [kind: string, sign: RegExp])[] = [
  ['comments', /<(?:\w+:)?legacyDrawing\s/],
  ['threadedComment', /<(?:\w+:)?legacyDrawing\s/],
  ['vmlDrawing', /<p:(?:oleObj|control)\s[^<>]*\bspid="/],
]

/** What a page starts from, and a pivot table has its values from. The text has no id of it. */
const baseKinds: ReadonlyMap<string, string> = new Map([
  ['slide', 'slideLayout'],
  ['slideLayout', 'slideMaster'],
  ['slideMaster', 'theme'],
  ['pivotTable', 'pivotCacheDefinition'],
])

/** A document may have several of these, and names them in a list. */
const listedKinds: ReadonlySet<string> = new Set(['worksheet', 'chartsheet', 'slide'])

const partWithLinks =
  /^word\/[^/]+$|\/(?:worksheets|drawings|slides|slideLayouts|slideMasters|pivotTables|charts|diagrams|richData)\/[^/]+$/i

/** Whether the part is of a kind that mostly has links. */
export const mayHaveLinks = (part: string): boolean => partWithLinks.test(part)

const byNumber = new Intl.Collator('en', { numeric: true })

interface Part {
  readonly name: string
  /** the folders of those that refer to it */
  readonly sources: Set<string>
}

/** What is left of a package. */
interface LeftParts {
  readonly names: readonly string[]
  linksOf(part: string): Links
  readText(part: string): string
  /** Whether it may have had more links. */
  hasLost(part: string): boolean
}

/**
 * Finds the links that damage has taken. They led to the parts that nobody refers to any more, and the text that had them
 * tells how many there were of each kind. Programs number parts in the order in which these are referred to: of 760 files,
 * five had another one.
 */
export class LostLinks {
  readonly #left: LeftParts
  /** by kind, in the order of their numbers */
  readonly #parts = new Map<string, Part[]>()
  /** whether there are parts, other than pages, that a text named by an id which leads nowhere now */
  readonly #hasLooseWithId: boolean
  readonly #free = new Map<string, readonly Part[]>()
  /** by part and kind, the ids that lead nowhere */
  readonly #lostIds = new Map<string, ReadonlyMap<string, readonly string[]>>()
  /** by kind, how many those of all parts are */
  #lostCounts: ReadonlyMap<string, number> | undefined
  #layouts: LostLayouts | undefined
  /** by layout */
  #masters: ReadonlyMap<string, string> | undefined
  #themes: readonly Part[] | undefined

  constructor(left: LeftParts) {
    this.#left = left
    const byKey = new Map<string, Part>()
    for (const name of [...left.names].sort(byNumber.compare)) {
      const part: Part = { name, sources: new Set() }
      byKey.set(partKey(name), part)
      const kind = kindOf(name)
      const others = this.#parts.get(kind)
      if (others) others.push(part)
      else this.#parts.set(kind, [part])
    }
    for (const source of ['', ...left.names]) {
      for (const { target, external } of left.linksOf(source).values()) {
        if (!external) byKey.get(partKey(target))?.sources.add(folderOf(source))
      }
    }
    this.#hasLooseWithId = [...kindsWithId, ...signs.map(([kind]) => kind)].some(
      kind => !pages.has(kind) && this.#findFree(kind).length > 0,
    )
  }

  /** What is left of a part's links, and those that are found. Where it isn't sure which is which, they stay lost. */
  complete(part: string): Links {
    const left = this.#left.linksOf(part)
    const kind = kindOf(part)
    const mayHaveLost = pages.has(kind) || this.#hasLooseWithId
    const links = mayHaveLost ? this.#findNamed(part) : left
    const baseKind = baseKinds.get(kind)
    const hasBase = [...links.values()].some(({ type }) => type === baseKind)
    const base = baseKind && !hasBase && this.#findBase(part, baseKind)
    return base ? new Map([...links, [base, linkTo(base, baseKind)]]) : links
  }

  /** The same for the document itself, which knows its sheets, styles and the like by their kind. */
  completeDocument(part: string): Links {
    const links = this.#findNamed(part)
    const known = new Set(Array.from(links.values(), ({ type }) => type))
    const folder = folderOf(part)
    for (const kind of this.#parts.keys()) {
      if (kindsWithId.has(kind) || (known.has(kind) && !listedKinds.has(kind))) continue
      for (const { name } of this.#findFree(kind, folder)) {
        // No id has a dot in it.
        if (folder === '' || name.startsWith(`${folder}/`)) links.set(name, linkTo(name, kind))
      }
    }
    return links
  }

  #findBase(part: string, kind: string): string | undefined {
    if (kind === 'slideLayout') {
      this.#layouts ??= new LostLayouts(
        this.#namesOf('slide').map(name => ({ name, layout: this.#linkedFrom(name, kind)[0] })),
        this.#namesOf(kind),
        this.#left.readText,
      )
      return this.#layouts.find(part)
    }
    if (kind === 'slideMaster') {
      const masters = this.#namesOf(kind)
      this.#masters ??= new Map(
        masters.flatMap(master =>
          this.#linkedFrom(master, 'slideLayout').map(layout => [partKey(layout), master]),
        ),
      )
      return this.#masters.get(partKey(part)) ?? (masters.length === 1 ? masters[0] : undefined)
    }
    if (kind === 'theme') return this.#findTheme()
    const [only, ...others] = this.#namesOf(kind)
    return others.length === 0 ? only : undefined
  }

  /** The theme that no master refers to, if it is only one. The document refers to that of its first master, too. */
  #findTheme(): string | undefined {
    this.#themes ??= (this.#parts.get('theme') ?? []).filter(({ sources }) =>
      [...sources].every(source => !/masters$/i.test(source)),
    )
    return this.#themes.length === 1 ? this.#themes[0]!.name : undefined
  }

  #namesOf(kind: string): string[] {
    return (this.#parts.get(kind) ?? []).map(({ name }) => name)
  }

  #linkedFrom(part: string, kind: string): string[] {
    return Array.from(this.#left.linksOf(part).values()).flatMap(({ type, target }) =>
      type === kind ? target : [],
    )
  }

  #findNamed(part: string): Map<string, Relationship> {
    const links = new Map(this.#left.linksOf(part))
    for (const [kind, ids] of this.#lostIdsOf(part)) {
      // What several parts have lost may be that of any of them.
      if (this.#countLost(kind) === ids.length) this.#addLinks(links, part, kind, ids)
    }
    const diagrams = [...links.values()].flatMap(({ type, target }) =>
      type === 'diagramData' ? target : [],
    )
    const drawn = [...new Set(diagrams)]
      .flatMap(data => [...this.#left.readText(data).matchAll(drawnReference)])
      .flatMap(([, id]) => (links.has(id!) ? [] : id!))
    this.#addLinks(links, part, drawnDiagram, drawn)
    return links
  }

  #addLinks(
    links: Map<string, Relationship>,
    part: string,
    kind: string,
    ids: readonly string[],
  ): void {
    const targets = this.#findTargets(kind, ids.length, part)
    if (ids.length !== targets.length || !areInOrder(targets)) return
    for (const [at, id] of ids.entries()) links.set(id, linkTo(targets[at]!.name, kind))
  }

  #lostIdsOf(part: string): ReadonlyMap<string, readonly string[]> {
    let lost = this.#lostIds.get(part)
    if (!lost) {
      const links = this.#left.linksOf(part)
      const kinds = new Set(Array.from(links.values(), ({ type }) => type))
      lost = new Map(
        Array.from(listReferences(this.#left.readText(part)), ([kind, ids]) => [
          kind,
          [...ids].filter(id => !links.has(id) && !(id === kind && kinds.has(kind))),
        ]),
      )
      this.#lostIds.set(part, lost)
    }
    return lost
  }

  #countLost(kind: string): number {
    if (!this.#lostCounts) {
      const counts = new Map<string, number>()
      for (const part of this.#left.names.filter(name => this.#left.hasLost(name))) {
        for (const [lost, ids] of this.#lostIdsOf(part)) {
          counts.set(lost, (counts.get(lost) ?? 0) + ids.length)
        }
      }
      this.#lostCounts = counts
    }
    return this.#lostCounts.get(kind) ?? 0
  }

  #findTargets(kind: string, count: number, part: string): readonly Part[] {
    const free = this.#findFree(kind, folderOf(part))
    const all = this.#parts.get(kind) ?? []
    const last = /(\d+)\.\w+$/.exec(all.at(-1)?.name ?? '')?.[1] ?? 0
    // Where a number is missing, the part may be the lost one.
    if (Number(last) > all.length) return []
    // Others may have the same pictures.
    return kind === 'image' && free.length < count && all.length === count ? all : free
  }

  /** The parts of this kind that nobody refers to who might share them with those in the folder. */
  #findFree(kind: string, folder = ''): readonly Part[] {
    const isPage = pages.has(kind)
    const key = isPage ? `${kind} ${folder}` : kind
    let free = this.#free.get(key)
    if (!free) {
      free = (this.#parts.get(kind) ?? []).filter(
        ({ sources }) => sources.size === 0 || (isPage && !sources.has(folder)),
      )
      this.#free.set(key, free)
    }
    return free
  }
}

const linkTo = (target: string, type: string): Relationship => ({ type, target, external: false })

const folderOf = (part: string): string => part.slice(0, Math.max(0, part.lastIndexOf('/')))

/** Whether only their numbers tell them apart. Of parts with other names, nobody knows which one was referred to first. */
function areInOrder(parts: readonly Part[]): boolean {
  const names = parts.map(({ name }) => name.replace(/\.\w+$/, ''))
  const words = new Set(names.map(name => name.replace(/\d+$/, '')))
  return words.size === 1 && new Set(names).size === names.length
}

function kindOf(part: string): string {
  const [name = '', folder = ''] = part.split('/').reverse()
  const word = /^[a-z]*/i.exec(name)![0]
  if (noPicture.test(name)) return word
  if (folder === diagramFolder) return `diagram${word.charAt(0).toUpperCase()}${word.slice(1)}`
  return kindsByFolder.get(folder.toLowerCase()) ?? kindsByName.get(word) ?? word
}

/** By kind, the ids by which a text refers to other parts, in their order. The kind itself stands for one without an id. */
function listReferences(text: string): Map<string, Set<string>> {
  const references = new Map<string, Set<string>>()
  const add = (kind: string | undefined, id: string) => {
    if (kind) references.set(kind, (references.get(kind) ?? new Set()).add(id))
  }
  for (const [, element, id] of text.matchAll(reference)) add(kindsByElement.get(element!), id!)
  for (const [, name, id] of text.matchAll(partOfDiagram)) add(kindsByAttribute.get(name!), id!)
  for (const [kind, sign] of signs) if (sign.test(text)) add(kind, kind)
  return references
}
