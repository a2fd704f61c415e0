import type { Size } from '#common/size.ts'
import type { BuiltPackage } from '../../container/built-package.ts'
import { makeElement } from '../../xml/make-element.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import { makeFill } from '../drawing/paint/fill.ts'
import { readColor, readEmu } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { overlay, type Properties } from '../properties.ts'

/** The classes of frames whose text comes from each slide, with the property by which a slide shows them. */
export const fieldFrames: ReadonlyMap<string, string> = new Map([
  ['header', 'presentation:display-header'],
  ['footer', 'presentation:display-footer'],
  ['date-time', 'presentation:display-date-time'],
  ['page-number', 'presentation:display-page-number'],
])

export interface MasterPage {
  /** the part of the layout, which stands between slides and masters */
  readonly layout: string
  readonly fields: readonly XmlElement[]
  /** the colour of the background, where it has only one */
  readonly ground: string | undefined
  readonly size: Size | undefined
}

interface PageSource {
  partsOf(part: string): DrawingParts
  writeShapes(
    part: string,
    shapes: readonly XmlElement[],
    ground: string | undefined,
  ): readonly XmlElement[]
}

/** Writes each master when the first slide that has it is written. */
export class MasterPages {
  readonly #file: BuiltPackage
  readonly #styles: OdfStyles
  readonly #source: PageSource
  readonly #pages = new Map<string, MasterPage>()

  constructor(file: BuiltPackage, styles: OdfStyles, source: PageSource) {
    this.#file = file
    this.#styles = styles
    this.#source = source
  }

  /** Writes the master, too, if no slide before had it. */
  find(name = ''): MasterPage {
    const known = this.#pages.get(name)
    if (known) return known
    const page = this.#add(name, this.#pages.size + 1)
    this.#pages.set(name, page)
    return page
  }

  #add(name: string, number: number): MasterPage {
    const page = this.#styles.find('style:master-page', name)
    const [master, layout] = [`ppt/slideMasters/${number}.xml`, `ppt/slideLayouts/${number}.xml`]
    const look = this.#backgroundOf(page, name)
    const ground = colorOf(look)
    const children = page ? elements(page) : []
    const classOf = ({ attributes }: XmlElement) => attributes['presentation:class']
    // Frames with a class are placeholders: only what slides put in them is seen.
    const shapes = children.filter(shape => classOf(shape) === undefined)
    const fields = children.filter(shape => fieldFrames.has(classOf(shape) ?? ''))
    const size = readPageSize(this.#styles, name)
    const background = makeBackground(look, this.#styles, this.#source.partsOf(master), size)
    const content = this.#source.writeShapes(master, shapes, ground)
    this.#file.add(master, makePage('p:sldMaster', {}, background, content))
    this.#file.add(layout, makePage('p:sldLayout', {}, undefined, []))
    this.#file.relate(layout, { type: 'slideMaster', target: master, external: false })
    return { layout, fields, ground, size }
  }

  /** Some files have the background in a style that is named after the master. That is filled unless it says otherwise. */
  #backgroundOf(page: XmlElement | undefined, name: string): Properties {
    const own = this.#styles.propertiesOf('drawing-page', page?.attributes['draw:style-name'])
    const style = `${name}-background`
    if (own.has('draw:fill') || !this.#styles.find('presentation', style)) return own
    return overlay(painted, this.#styles.propertiesOf('presentation', style))
  }
}

const painted: Properties = new Map([['draw:fill', 'solid']])

/** EMU */
export function readPageSize(styles: OdfStyles, master: string | undefined): Size | undefined {
  const layout = styles.find('style:master-page', master)?.attributes['style:page-layout-name']
  const properties = styles.propertiesOf('style:page-layout', layout)
  const width = readEmu(properties.get('fo:page-width'))
  const height = readEmu(properties.get('fo:page-height'))
  return width && height ? { width, height } : undefined
}

export function makePage(
  name: string,
  attributes: Readonly<Record<string, number | undefined>>,
  background: XmlElement | undefined,
  shapes: readonly XmlElement[],
): XmlElement {
  const tree = makeElement('p:spTree', {}, shapes)
  return makeElement(name, attributes, [makeElement('p:cSld', {}, [background, tree])])
}

/** Undefined where a page shows what is below it. */
export function makeBackground(
  look: Properties,
  styles: OdfStyles,
  parts: DrawingParts,
  size: Size | undefined,
): XmlElement | undefined {
  if ((look.get('draw:fill') ?? 'none') === 'none') return undefined
  const fill = makeFill(look, styles, parts, 'frame', size)
  return makeElement('p:bg', {}, [makeElement('p:bgPr', {}, [fill])])
}

export function colorOf(look: Properties): string | undefined {
  return look.get('draw:fill') === 'solid' ? readColor(look.get('draw:fill-color')) : undefined
}
