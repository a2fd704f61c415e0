import { elements, type XmlElement } from '../xml/xml-element.ts'
import { readPt, readShare, usualFontSize } from './lengths.ts'

/**
 * What a style says, by attribute. "frame:margin" and "text:background-color" are those of a frame and of
 * letters, which files name like those of paragraphs.
 */
export type Properties = ReadonlyMap<string, string>

export const noProperties: Properties = new Map()

/** Latin, East Asian and other letters have sizes of their own. */
const fontSizes = ['fo:font-size', 'style:font-size-asian', 'style:font-size-complex']

/** Pairs of attributes that say the same thing: one of them in a style overrides the other one of its parents. */
const rivals: ReadonlyMap<string, string> = new Map([
  ['fo:color', 'style:use-window-font-color'],
  ['style:use-window-font-color', 'fo:color'],
  ['style:font-name', 'fo:font-family'],
  ['fo:font-family', 'style:font-name'],
  ['fo:text-transform', 'fo:font-variant'],
  ['fo:font-variant', 'fo:text-transform'],
])

/**
 * Frames have margins and grounds beside those of the paragraphs in them, and letters a ground and lines, too. Newer programs
 * name the latter in their own way.
 */
const apart: readonly (readonly [part: RegExp, names: RegExp, prefix: string])[] = [
  [/:graphic-properties$/, /^fo:(?=margin|padding|border|background-color)/, 'frame:'],
  [/:text-properties$/, /^(?:fo|loext):(?=padding|border|background-color)/, 'text:'],
]

export function ownProperties(style: XmlElement): Properties {
  const properties = new Map<string, string>()
  for (const { name, attributes } of elements(style)) {
    if (!name.endsWith('-properties')) continue
    const [, names, prefix = ''] = apart.find(([part]) => part.test(name)) ?? []
    for (const [attribute, value] of Object.entries(attributes)) {
      properties.set(names ? attribute.replace(names, prefix) : attribute, value)
    }
  }
  return properties
}

const forAllSides = /:(?:border|padding|margin)$/
const sides = ['top', 'left', 'bottom', 'right']

/** What is said below, changed by what is said above. */
export function overlay(below: Properties, above: Properties): Properties {
  if (above.size === 0) return below
  const properties = new Map(below)
  for (const name of above.keys()) {
    const rival = rivals.get(name)
    if (rival && !above.has(rival)) properties.delete(rival)
    // What is said of all sides counts for each.
    if (forAllSides.test(name)) for (const side of sides) properties.delete(`${name}-${side}`)
  }
  for (const [name, value] of above) properties.set(name, value)
  for (const name of fontSizes) {
    const size = scaleFont(above.get(name), below.get(name))
    if (size) properties.set(name, size)
  }
  return properties
}

/** A size in percent is one of what is below, whenever that becomes known. */
function scaleFont(size: string | undefined, outer: string | undefined): string | undefined {
  const share = readShare(size)
  if (share === undefined || outer === undefined) return size
  const outerShare = readShare(outer)
  if (outerShare !== undefined) return `${share * outerShare * 100}%`
  return `${share * (readPt(outer) ?? usualFontSize)}pt`
}
