import { randomId } from '#common/random-id.ts'
import type { Relationship } from '../../container/office-package.ts'
import { linkAddress } from '../../link-address.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** Ways through a deck, as office programs and the engine name them. */
const jumps: ReadonlySet<string> = new Set([
  'firstslide',
  'lastslide',
  'nextslide',
  'previousslide',
])

/** Gives slides their ids, and turns links to them into addresses that the engine knows. */
export class DeckLinks {
  readonly #slides: ReadonlyMap<string, string>

  constructor(slideParts: readonly string[]) {
    this.#slides = new Map(slideParts.map(part => [part, randomId()]))
  }

  slideId(part: string): string | undefined {
    return this.#slides.get(part)
  }

  /** Reads `a:hlinkClick`; undefined for a link that leads nowhere from here, or that could run script. */
  read(
    link: XmlElement | undefined,
    relationships: ReadonlyMap<string, Relationship> | undefined,
  ): string | undefined {
    if (!link) return undefined
    const { action = '', 'r:id': id = '' } = link.attributes
    const jump = /jump=(\w+)/.exec(action)?.[1] ?? ''
    if (jumps.has(jump)) return `#jump=${jump}`
    const target = relationships?.get(id)
    if (!target) return undefined
    if (target.external) return linkAddress(target.target)
    const slide = this.#slides.get(target.target)
    return slide && `#${slide}`
  }
}
