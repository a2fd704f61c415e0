import type { Size } from '#common/size.ts'
import { findRelated } from '../../container/find-related.ts'
import { readListedParts } from '../../container/listed-parts.ts'
import type { OfficePackage, Relationship } from '../../container/office-package.ts'
import type { DrawingSource } from '../../drawing/drawing-source.ts'
import { openTheme } from '../../drawing/read-theme.ts'
import { readInteger } from '../../drawing/read-values.ts'
import { pxFromEmu } from '../../drawing/units.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import { childElement, childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import type { DeckPage } from './deck-page.ts'

/** More slides would take minutes to read and can't be meant. */
const mostSlides = 5000

const slideTypes: ReadonlySet<string> = new Set(['slide'])

type Relationships = ReadonlyMap<string, Relationship>

/** A presentation's pages. Layouts and masters are read once, when the first page that needs them is. */
export class Deck {
  /** what the presentation says of itself; undefined where damage has taken that */
  readonly xml: XmlElement | undefined
  readonly images: DrawnImages
  readonly #file: OfficePackage
  readonly #relationships: Relationships
  readonly #bases = new Map<string, DeckPage | undefined>()

  constructor(file: OfficePackage, images: DrawnImages) {
    this.xml = file.readXml(file.mainPart)
    this.images = images
    this.#file = file
    this.#relationships = file.relationshipsOf(file.mainPart)
  }

  /** The parts of the slides that are there, in the order in which they are shown. */
  slideParts(): string[] {
    const listed = readListedParts(this.#file, this.xml, 'p:sldIdLst', slideTypes)
    const parts = listed.flatMap(({ part }) => (part && this.#file.has(part) ? [part] : []))
    return [...new Set(parts)].slice(0, mostSlides)
  }

  get size(): Size {
    const size = childElement(this.xml, 'p:sldSz')
    if (size) return readSlideSize(size)
    return guessSlideSize(this.#readRelated(this.#relationships, 'slideMaster'))
  }

  get tableStyles(): XmlElement | undefined {
    return this.#readRelated(this.#relationships, 'tableStyles')
  }

  readSlide(part: string): DeckPage | undefined {
    return this.#readPage(part, 'slide')
  }

  #readBase(part: string, level: 'layout' | 'master'): DeckPage | undefined {
    if (!this.#bases.has(part)) {
      // Before it is read: a damaged layout may name itself as its master.
      this.#bases.set(part, undefined)
      this.#bases.set(part, this.#readPage(part, level))
    }
    return this.#bases.get(part)
  }

  #readPage(part: string, level: DeckPage['level']): DeckPage | undefined {
    const xml = this.#file.readXml(part)
    if (!xml) return undefined
    const relationships = this.#file.relationshipsOf(part)
    const base = level === 'master' ? undefined : this.#findBase(relationships, level)
    const source: DrawingSource = {
      package: this.#file,
      relationships,
      images: this.images,
      theme: base?.source.theme ?? openTheme(this.#file, findRelated(relationships, 'theme')),
      aliases: readAliases(xml) ?? base?.source.aliases,
    }
    return { level, part, xml, source, base }
  }

  #findBase(relationships: Relationships, level: 'slide' | 'layout'): DeckPage | undefined {
    const [type, baseLevel] =
      level === 'slide'
        ? (['slideLayout', 'layout'] as const)
        : (['slideMaster', 'master'] as const)
    const found = findRelated(relationships, type)
    return found === undefined ? undefined : this.#readBase(found, baseLevel)
  }

  #readRelated(relationships: Relationships, type: string): XmlElement | undefined {
    const found = findRelated(relationships, type)
    return found === undefined ? undefined : this.#file.readXml(found)
  }
}

/** Which colours of the theme a page calls text and background: a master's own, or another page's instead. */
function readAliases(page: XmlElement): ReadonlyMap<string, string> | undefined {
  const map =
    childElement(page, 'p:clrMap') ?? descendant(page, 'p:clrMapOvr', 'a:overrideClrMapping')
  return map && new Map(Object.entries(map.attributes))
}

/** px */
function readSlideSize({ attributes }: XmlElement): Size {
  const side = (text: string | undefined, usual: number) => {
    const length = pxFromEmu(readInteger(text))
    return length >= 1 ? Math.min(length, longestSide) : usual
  }
  return {
    width: side(attributes.cx, usualSlide.width),
    height: side(attributes.cy, usualSlide.height),
  }
}

/** Where damage has taken the size of the slides, they are wide if their master needs it. */
function guessSlideSize(master: XmlElement | undefined): Size {
  const shapes = childrenNamed(descendant(master, 'p:cSld', 'p:spTree'), 'p:sp')
  const isWide = shapes.some(shape => {
    const place = descendant(shape, 'p:spPr', 'a:xfrm')
    const left = readInteger(childElement(place, 'a:off')?.attributes.x)
    const width = readInteger(childElement(place, 'a:ext')?.attributes.cx)
    return pxFromEmu(left + width) > usualSlide.width
  })
  return isWide ? wideSlide : usualSlide
}

/** px of 10 by 7.5 inches, which slides have that say nothing */
const usualSlide: Size = { width: 960, height: 720 }
/** px of 13.33 by 7.5 inches */
const wideSlide: Size = { width: 1280, height: 720 }
/** px. Presentation programs allow 56 inches, which are 5376 px: what is longer than this is damaged. */
const longestSide = 10_000
