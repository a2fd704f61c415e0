import { type ArtRecord, findRecord, readRecords } from '../art/records.ts'
import type { BuiltPackage } from '../container/built-package.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { deckRecord } from './record-types.ts'
import { readString } from './stored-string.ts'

interface Target {
  readonly address: string
  /** of a place inside the document, such as "256,1,Title" for the slide with that id */
  readonly place: string
}

const actions = { jump: 3, link: 4 } as const

/** in the head of an action */
const targetOffset = 4
const actionOffset = 8
const jumpOffset = 10
const linkedJumpOffset = 12
const actionSize = 13

/** Ways through the deck: by the number that an action has for them, and by that of a link's kind. */
const jumps = [undefined, 'nextslide', 'previousslide', 'firstslide', 'lastslide']
const linkedJumps = ['nextslide', 'previousslide', 'firstslide', 'lastslide']

/** the instances of a link's strings */
const strings = { address: 1, place: 3 } as const

/** What clicks on texts and shapes do. */
export class DeckLinks {
  readonly #file: BuiltPackage
  readonly #targets: ReadonlyMap<number, Target>
  readonly #slideParts: ReadonlyMap<number, string>

  /** `slideParts` has the slides by their ids. */
  constructor(
    file: BuiltPackage,
    documentRecords: readonly ArtRecord[],
    slideParts: ReadonlyMap<number, string>,
  ) {
    this.#file = file
    this.#targets = readTargets(findRecord(documentRecords, deckRecord.links))
    this.#slideParts = slideParts
  }

  /**
   * `a:hlinkClick` for the head of an action; undefined for one that isn't a link. Each call may add a
   * relationship to `part`, in which the element has to stand.
   */
  elementOf({ content }: ArtRecord, part: string): XmlElement | undefined {
    if (content.length < actionSize) return undefined
    const action = content.u8(actionOffset)
    if (action === actions.jump) return jumpElement(jumps[content.u8(jumpOffset)])
    if (action !== actions.link) return undefined
    const jump = jumpElement(linkedJumps[content.u8(linkedJumpOffset)])
    return jump ?? this.#targetElement(this.#targets.get(content.u32(targetOffset)), part)
  }

  #targetElement(target: Target | undefined, part: string): XmlElement {
    const { address = '', place = '' } = target ?? {}
    const slide = this.#slideParts.get(Number.parseInt(place, 10))
    // One that leads nowhere from here still looks like a link.
    if (!slide && !address) return makeElement('a:hlinkClick', { action: 'ppaction://noaction' })
    const id = slide
      ? this.#file.relate(part, { type: 'slide', target: slide, external: false })
      : this.#file.relate(part, { type: 'hyperlink', target: address, external: true })
    return makeElement('a:hlinkClick', { 'r:id': id })
  }
}

function jumpElement(jump: string | undefined): XmlElement | undefined {
  const action = `ppaction://hlinkshowjump?jump=${jump}`
  return jump === undefined ? undefined : makeElement('a:hlinkClick', { action })
}

function readTargets(list: ArtRecord | undefined): ReadonlyMap<number, Target> {
  const targets = new Map<number, Target>()
  for (const { type, content } of list ? readRecords(list.content) : []) {
    if (type !== deckRecord.link) continue
    const records = readRecords(content)
    const id = findRecord(records, deckRecord.linkHead)?.content
    if (id && id.length >= 4) {
      const address = readString(records, strings.address) ?? ''
      targets.set(id.u32(0), { address, place: readString(records, strings.place) ?? '' })
    }
  }
  return targets
}
