/*
 * Turns the pages of an OpenDocument presentation into a package with one main presentation part
 * and one part per slide. `openSlides` gathers the pages and two style sets, then `SlideWriter`
 * registers a callback for each slide and links it from the main part. Each callback finds the
 * page's master, settles background and visibility, and sends the shapes through `#writeShapes`,
 * which masters share. Links between slides are resolved by page name, so the name map covers the
 * whole deck before a slide is written.
 */
import { withoutAddressEscapes } from '#common/without-address-escapes.ts'
import { BuiltPackage } from '../../container/built-package.ts'
import { presentationPart } from '../../container/main-part.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { solidFill } from '../../drawing/color/solid-fill.ts'
import { makeElement } from '../../xml/make-element.ts'
import {
  childrenNamed,
  descendant,
  elements,
  isElement,
  type XmlElement,
} from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import type { ShapeSource } from '../drawing/shape-source.ts'
import { embeddedStyle } from '../drawing/shape-style.ts'
import { writeShapes } from '../drawing/shape-writer.ts'
import { drawnTextWriter, writeDrawnText } from '../drawing/text/drawing-text.ts'
import { usualDrawingLook } from '../drawing/usual-drawing-look.ts'
import { usualTables } from '../drawing/usual-tables.ts'
import { Media } from '../media.ts'
import { OdfStyles } from '../odf-styles.ts'
import { readSettings } from '../read-settings.ts'
import {
  colorOf,
  fieldFrames,
  MasterPages,
  makeBackground,
  makePage,
  readPageSize,
} from './master-pages.ts'
import { SlideFields } from './slide-fields.ts'

/** Brings an OpenDocument presentation into the parts of a modern one. */
export function openSlides(source: OfficePackage, content: XmlElement): OfficePackage {
  const presentation = descendant(content, 'office:body', 'office:presentation')
  if (!presentation) throw new Error('The file holds no slides.')
  const look = source.readXml('styles.xml')
  const pages = childrenNamed(presentation, 'draw:page')
  // Later entries win in a Map, so a tab distance from the settings replaces one that the usual
  // look gives.
  const usual = new Map([...usualDrawingLook(source), ...readTabDistance(source)])
  const styles = new OdfStyles([usualTables, look, content], usual)
  const masterStyles = new OdfStyles([usualTables, look], usual)
  return new SlideWriter(source, { styles, masterStyles, presentation, pages }).write()
}

/** How far apart tabs end where a text says nothing of it: decks made from others keep the distance of those. */
function readTabDistance(source: OfficePackage): [string, string][] {
  // A missing setting becomes NaN, which fails the test below just as zero does, so no entry is
  // added. A value of 1250 gives "12.5mm".
  const hundredthsOfMm = Number(readSettings(source.readXml('settings.xml')).get('DefaultTabStop'))
  return hundredthsOfMm > 0 ? [['style:tab-stop-distance', `${hundredthsOfMm / 100}mm`]] : []
}

interface Deck {
  readonly styles: OdfStyles
  /** Masters call their own styles by the same names as slides do theirs. */
  readonly masterStyles: OdfStyles
  readonly presentation: XmlElement
  readonly pages: readonly XmlElement[]
}

/** Where shapes stand. */
interface Surroundings {
  readonly part: string
  readonly styles: OdfStyles
  /**
   * The colour behind the shapes, from the page or else its master; undefined where neither has
   * one.
   */
  readonly ground: string | undefined
  /** the slide that fields tell of */
  readonly slide?: XmlElement
}

class SlideWriter {
  readonly #file: BuiltPackage
  readonly #styles: OdfStyles
  readonly #masterStyles: OdfStyles
  readonly #deck: Deck
  readonly #media: Media
  readonly #masters: MasterPages
  readonly #fields: SlideFields
  /** the parts of slides by their names */
  readonly #slides: ReadonlyMap<string, string>

  constructor(source: OfficePackage, deck: Deck) {
    const { styles, masterStyles } = deck
    this.#file = new BuiltPackage(presentationPart, source.budget)
    this.#styles = styles
    this.#masterStyles = masterStyles
    this.#deck = deck
    this.#media = new Media(source, this.#file)
    this.#fields = new SlideFields(deck.presentation, styles)
    // Keys must match what `#findSlide` looks up: a third page without a name is stored as
    // "page3". If two pages share a name, the later one gets the links.
    this.#slides = new Map(
      deck.pages.map(({ attributes }, at) => [
        attributes['draw:name'] ?? `page${at + 1}`,
        partOf(at),
      ]),
    )
    // Made last because its callbacks reach `#media`, `#slides` and `#fields`, which must be set
    // before any of them runs. Shapes of masters get no slide, so their fields receive no text
    // from one.
    this.#masters = new MasterPages(this.#file, masterStyles, {
      partsOf: part => this.#partsOf(part),
      writeShapes: (part, shapes, ground) =>
        this.#writeShapes(shapes, { part, styles: masterStyles, ground }),
    })
  }

  write(): OfficePackage {
    // The order of these ids is the order in which the slides are shown.
    const ids = this.#deck.pages.map((page, at) => {
      this.#file.addLater(partOf(at), () => this.#writeSlide(page, partOf(at)))
      const id = this.#file.relate(presentationPart, {
        type: 'slide',
        target: partOf(at),
        external: false,
      })
      return makeElement('p:sldId', { 'r:id': id })
    })
    const list = makeElement('p:sldIdLst', {}, ids)
    this.#file.add(presentationPart, makeElement('p:presentation', {}, [list, this.#makeSize()]))
    return this.#file
  }

  #makeSize(): XmlElement {
    // A presentation has one size for all its slides, so the master of the first page decides it.
    const name = this.#deck.pages[0]?.attributes['draw:master-page-name']
    const size = readPageSize(this.#masterStyles, name)
    return makeElement('p:sldSz', { cx: size?.width, cy: size?.height })
  }

  #writeSlide(page: XmlElement, part: string): XmlElement {
    const { attributes } = page
    const master = this.#masters.find(attributes['draw:master-page-name'])
    const look = this.#styles.propertiesOf('drawing-page', attributes['draw:style-name'])
    // Just an explicit "false" switches something off; a page that says nothing keeps its
    // background and master objects.
    const isOff = (name: string) => look.get(`presentation:${name}`) === 'false'
    const showsMaster = !isOff('background-objects-visible')
    const ground = colorOf(look) ?? master.ground
    // Unlike the background, these frames need an explicit "true" in the page's style, and they go
    // when the master's objects are hidden.
    const fields = master.fields.filter(field => {
      const option = fieldFrames.get(field.attributes['presentation:class'] ?? '')
      return showsMaster && look.get(option ?? '') === 'true'
    })
    const shapes = elements(page).filter(
      shape => shape.attributes['presentation:placeholder'] !== 'true',
    )
    // A hidden background becomes plain white, as leaving it out would let that of the layout or
    // master show through.
    const background = isOff('background-visible')
      ? plainBackground
      : makeBackground(look, this.#styles, this.#partsOf(part), master.size)
    const isHidden = look.get('presentation:visibility') === 'hidden'
    // Both attributes count as true when absent, so a value is given only to turn them off.
    const settings = { show: isHidden ? 0 : undefined, showMasterSp: showsMaster ? undefined : 0 }
    // Later shapes lie on top, so the master's fields come first and stay beneath the slide's own
    // shapes. They are read with the master's styles but filled with this slide's texts.
    const content = [
      ...this.#writeShapes(fields, {
        part,
        styles: this.#masterStyles,
        ground,
        slide: page,
      }).filter(showsText),
      ...this.#writeShapes(shapes, { part, styles: this.#styles, ground, slide: page }),
    ]
    this.#file.relate(part, { type: 'slideLayout', target: master.layout, external: false })
    return makePage('p:sld', settings, background, content)
  }

  #writeShapes(
    shapes: readonly XmlElement[],
    { part, styles, ground, slide }: Surroundings,
  ): XmlElement[] {
    const parts = this.#partsOf(part)
    const references = {
      budget: parts.budget,
      addLink: parts.addLink,
      addPicture: parts.addPicture,
      // Without a slide this yields undefined, the same answer `textOf` gives for elements that
      // are no such field.
      fieldText: (field: XmlElement) => slide && this.#fields.textOf(field, slide),
    }
    const source: ShapeSource = {
      styles,
      parts,
      ground,
      hasHeadsOnOutlines: true,
      writeText: drawnTextWriter(references, styles),
      // Embedded text brings its own styles, which replace the surrounding ones, but it still
      // stands on the same ground.
      writeEmbedded: ({ text: content, styles: own }) =>
        writeDrawnText(content, embeddedStyle(own, ground), own, references),
    }
    return shapes.flatMap(shape => writeShapes(shape, source)).map(({ element }) => element)
  }

  /** Slides without a name of their own are "page2" here, while links call them as their program shows them: "Slide 2". */
  #findSlide(name: string): string | undefined {
    // The exact name goes first, so a slide really called "Slide 2" wins over the second unnamed
    // one.
    return this.#slides.get(name) ?? this.#slides.get(name.replace(/^\D+ (?=\d+$)/, 'page'))
  }

  #partsOf(part: string): DrawingParts {
    return this.#media.partsOf(part, name => {
      const target = this.#findSlide(withoutAddressEscapes(name))
      // A name that matches no slide gives undefined and leaves no relationship behind.
      return target && this.#file.relate(part, { type: 'slide', target, external: false })
    })
  }
}

/** Slides without a footer or a date have empty frames for them. */
function showsText({ name, children }: XmlElement): boolean {
  // Strings count only inside `a:t`, and a single space is enough to keep the frame.
  if (name === 'a:t') return children.some(text => text !== '')
  return children.some(child => isElement(child) && showsText(child))
}

/**
 * Counts from one: index 0 is slide1.xml. Parts, relationships and the name map must all use this
 * path.
 */
const partOf = (at: number) => `ppt/slides/slide${at + 1}.xml`

/**
 * One element serves every slide with a hidden background, so it must not be changed in place.
 */
const plainBackground = makeElement('p:bg', {}, [makeElement('p:bgPr', {}, [solidFill('ffffff')])])
