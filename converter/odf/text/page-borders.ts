import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { makeBorders } from '../borders.ts'
import { twipsPerPt } from '../lengths.ts'
import type { Properties } from '../properties.ts'
import { ownMargin } from './page-size.ts'

/** 1/20 pt: modern files have no larger distance than 31 pt between a border and the edge of the page */
const mostDistance = 620

/** Borders lie behind the text, though not behind pictures that do so, too. */
const behind = { 'w:zOrder': 'back' }

export function makePageBorders(page: Properties): XmlElement | undefined {
  const borders = makeBorders(page)
  if (borders.length === 0) return undefined
  const margins = new Map(
    borders.map(({ name }) => [name, ownMargin(name.slice('w:'.length), page)]),
  )
  // Those that are too far from the edge are measured from the text, as modern files do by themselves.
  if (Math.max(...margins.values()) > mostDistance)
    return makeElement('w:pgBorders', behind, borders)
  return makeElement(
    'w:pgBorders',
    { ...behind, 'w:offsetFrom': 'page' },
    borders.map(({ name, attributes }) => {
      const space = Math.round(margins.get(name)! / twipsPerPt)
      return makeElement(name, { ...attributes, 'w:space': space })
    }),
  )
}
