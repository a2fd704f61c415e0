import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { roomOfLine } from '../borders.ts'
import { readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { runsLeft } from '../runs-left.ts'
import { sideOf } from '../side-of.ts'

/** Where a paragraph stands in a list */
export interface ListPlace extends ItemPlace {
  /** The paragraph is in the list by its style, not by the text around it. */
  readonly isOfStyle: boolean
}

/** What a list says of the place */
export interface ItemPlace {
  /** that of the list, as `ListNumbering` gives it */
  readonly number: number
  /** counted from 0 */
  readonly level: number
  /** False for the other paragraphs of an item, which only stand below its text. */
  readonly isNumbered: boolean
  /** `w:ind`, as the list has it there */
  readonly indents: XmlElement | undefined
  /** 1/20 pt from the margin to the tab stop that the list has behind its numbers, if it names one */
  readonly stop: number | undefined
  /** Its indents add to those of the paragraph. */
  readonly isOlder: boolean
}

/** `w:ind` of a paragraph that has these `properties`, up to its border. */
export function findIndents(
  properties: Properties,
  style: string | undefined,
  list: ListPlace | undefined,
  styles: OdfStyles,
): XmlElement {
  const own = makeIndents(
    readTwips(sideOf(properties, 'fo:margin', 'left')),
    readTwips(sideOf(properties, 'fo:margin', 'right')),
    readTwips(properties.get('fo:text-indent')),
  )
  return list ? placeInList(own, list, listChanges(style, styles, list)) : own
}

/**
 * The properties that count over those of the paragraph's list: what was changed for the paragraph alone. What its styles
 * with a name say only counts where one of them puts it in the list, up to that one. The indents of older lists add to all
 * that is said.
 */
function listChanges(
  style: string | undefined,
  styles: OdfStyles,
  { isOfStyle, isOlder }: ListPlace,
): ReadonlySet<string> {
  const changes = new Set<string>()
  for (const name of styles.withParents('paragraph', style)) {
    if (!isOfStyle && !isOlder && !styles.isAutomatic('paragraph', name)) break
    for (const property of styles.ownPropertiesOf('paragraph', name).keys()) changes.add(property)
    if (!isOlder && styles.find('paragraph', name)?.attributes['style:list-style-name']) break
  }
  return changes
}

/** Where text stands in a list: as that says, but for the `changes` that count over it. */
function placeInList(own: XmlElement, list: ListPlace, changes: ReadonlySet<string>): XmlElement {
  const { attributes } = list.indents ?? makeIndents()
  const right = Number(own.attributes['w:right'])
  const hasLeft = changes.has('fo:margin-left') || changes.has('fo:margin')
  const hasFirst = changes.has('fo:text-indent')
  const ownLeft = Number(own.attributes['w:left'])
  const left = Number(attributes['w:left'] ?? 0)
  if (list.isOlder && (hasLeft || hasFirst)) {
    return makeIndents(ownLeft + left, right, firstLine(own.attributes) + firstLine(attributes))
  }
  const first = firstLine(hasFirst ? own.attributes : attributes)
  return makeIndents(hasLeft ? ownLeft : left, right, first)
}

const firstLine = (indents: XmlElement['attributes']) =>
  Number(indents['w:firstLine'] ?? 0) - Number(indents['w:hanging'] ?? 0)

/** `w:ind` of lengths in 1/20 pt */
export function makeIndents(left = 0, right = 0, first = 0): XmlElement {
  return makeElement('w:ind', {
    'w:left': left,
    'w:right': right,
    ...(first < 0 ? { 'w:hanging': -first } : { 'w:firstLine': first }),
  })
}

/** Indents reach up to the border of a paragraph here, and up to its text in modern files. */
export function makeRoomForLines(
  { name, attributes }: XmlElement,
  properties: Properties,
): XmlElement {
  const [left, right] = [roomOfLine(properties, 'left'), roomOfLine(properties, 'right')]
  const [before, after] = runsLeft(properties) ? [right, left] : [left, right]
  return makeElement(name, {
    ...attributes,
    'w:left': Number(attributes['w:left']) + before,
    'w:right': Number(attributes['w:right']) + after,
  })
}
