import { plainGround } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readColor, readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { runsLeft } from '../runs-left.ts'
import { makeIndents } from './paragraph-indents.ts'
import type { ColumnText } from './text-columns.ts'

/** What a section has around and behind its blocks. Modern files only know such of the blocks themselves. */
export interface SectionLook {
  /** 1/20 pt from the page's margin */
  readonly left: number
  readonly right: number
  readonly ground: string | undefined
  /** where there are several */
  readonly columns: ColumnText | undefined
}

export const noSection: SectionLook = { left: 0, right: 0, ground: undefined, columns: undefined }

/** Sections with a condition are stored with its result. */
export const isHiddenSection = ({ attributes }: XmlElement): boolean =>
  attributes['text:display'] === 'none' || attributes['text:is-hidden'] === 'true'

/**
 * A section in another one has the look of that, but for what it says itself. All margins count from the page's, and a
 * section that names one of them has none at the other side. Only columns stay those of the outer one: modern files have
 * none within others.
 */
export function readSection(
  { attributes }: XmlElement,
  styles: OdfStyles,
  { plainColorOf }: { plainColorOf(path: string): string | undefined },
  outer: SectionLook,
): SectionLook {
  const name = attributes['text:style-name']
  const look = styles.propertiesOf('section', name)
  const [left, right] = ['left', 'right'].map(side => readTwips(look.get(`fo:margin-${side}`)))
  const image = styles.findIn('section', name, [
    'style:section-properties',
    'style:background-image',
  ])
  const path = image?.attributes['xlink:href']
  const ground =
    readColor(look.get('fo:background-color')) ?? (path ? plainColorOf(path) : outer.ground)
  const hasMargins = left !== undefined || right !== undefined
  const own = styles.findIn('section', name, ['style:section-properties', 'style:columns'])
  const columns = outer.columns ?? readColumns(own, look)
  if (!hasMargins && ground === outer.ground && columns === outer.columns) return outer
  const margins = hasMargins ? { left: left ?? 0, right: right ?? 0 } : outer
  return { ...outer, ...margins, ground, columns }
}

/** Undefined for a single one. */
function readColumns(element: XmlElement | undefined, look: Properties): ColumnText | undefined {
  if (!element || !(Number(element.attributes['fo:column-count']) > 1)) return undefined
  const hasDirection = /^(?:lr|rl)/.test(look.get('style:writing-mode') ?? '')
  return {
    element,
    isBalanced: look.get('text:dont-balance-text-columns') !== 'true',
    runsLeft: hasDirection ? runsLeft(look) : undefined,
  }
}

/** `properties` are those of a paragraph. */
export function placeInSection(properties: XmlElement, section: SectionLook): XmlElement {
  const { left, right, ground } = section
  if (!left && !right && !ground) return properties
  const indents = childElement(properties, 'w:ind') ?? makeIndents()
  const tabs = childElement(properties, 'w:tabs')
  const shade = childElement(properties, 'w:shd')
  const replaced = new Set<XmlElement | string | undefined>([indents, tabs, shade])
  return makeElement(properties.name, properties.attributes, [
    ...properties.children.filter(child => !replaced.has(child)),
    movedBy(indents, { 'w:left': left, 'w:right': right }),
    tabs &&
      makeElement(
        tabs.name,
        {},
        elements(tabs).map(tab => movedBy(tab, { 'w:pos': left })),
      ),
    shade ?? (ground ? plainGround(ground) : undefined),
  ])
}

function movedBy({ name, attributes }: XmlElement, moves: Readonly<Record<string, number>>) {
  const moved = Object.entries(moves).map(([key, by]) => [key, Number(attributes[key] ?? 0) + by])
  return makeElement(name, { ...attributes, ...Object.fromEntries(moved) })
}
