import { stretchedEnd } from '../../own-attributes.ts'
import { plainGround } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { makeBorders, roomOfLine } from '../borders.ts'
import { readColor, readShare, readTwips } from '../lengths.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'
import { runsLeft } from '../runs-left.ts'
import { sideOf } from '../side-of.ts'
import { withGroundEdge } from './ground-edge.ts'
import type { LayoutHabits } from './layout-habits.ts'
import { readLineRoom } from './line-room.ts'
import { makeRunProperties } from './run-properties.ts'

/** Programs write "start" for the left side, whichever way a text runs. In modern files it is where the text begins. */
const alignments: ReadonlyMap<string, readonly [usual: string, runningLeft: string]> = new Map([
  ['start', ['start', 'end']],
  ['left', ['start', 'end']],
  ['end', ['end', 'start']],
  ['right', ['end', 'start']],
  ['center', ['center', 'center']],
  ['justify', ['both', 'both']],
])
const tabKinds: ReadonlyMap<string, string> = new Map([
  ['right', 'right'],
  ['center', 'center'],
  ['char', 'decimal'],
])

export interface ListPlace {
  /** that of the list, as `ListNumbering` gives it */
  readonly number: number
  /** counted from 0 */
  readonly level: number
  /** False for the other paragraphs of an item, which only stand below its text. */
  readonly isNumbered: boolean
  /** `w:ind`, as the list has it there */
  readonly indents: XmlElement | undefined
  /** Its indents add to those of the paragraph. */
  readonly isOlder: boolean
  /** The paragraph is in the list by its style, not by the text around it. */
  readonly isOfStyle?: boolean
}

interface ParagraphRole {
  readonly style: string | undefined
  readonly list: ListPlace | undefined
  /** the level of a heading, counted from 0 */
  readonly heading: number | undefined
}

/** `properties` are those of the style, over what a shape around the text says. */
export function makeParagraphProperties(
  properties: Properties,
  { style, list, heading }: ParagraphRole,
  styles: OdfStyles,
  habits: LayoutHabits,
): XmlElement {
  const get = (name: string) => properties.get(name)
  const flag = (name: string, isOn: boolean) => (isOn ? makeElement(name) : undefined)
  const isLeftward = runsLeft(properties)
  const alignment = alignments.get(get('fo:text-align') ?? '')?.[isLeftward ? 1 : 0]
  const lastLine = get('fo:text-align-last') === 'justify' ? { [stretchedEnd]: 1 } : undefined
  const ground = readColor(get('fo:background-color'))
  const edged = withGroundEdge(properties, ground)
  const own = readIndents(properties)
  const indents = list ? placeInList(own, list, listChanges(style, styles, list)) : own
  const contextual = get('style:contextual-spacing') ?? get('loext:contextual-spacing')
  const joinsStyle = contextual === 'true'
  return makeElement('w:pPr', {}, [
    joinsStyle ? makeElement('w:pStyle', { 'w:val': namedStyle(style, styles) }) : undefined,
    alignment ? makeElement('w:jc', { 'w:val': alignment, ...lastLine }) : undefined,
    habits.hasLinesOutside ? indents : makeRoomForLines(indents, edged),
    makeSpacing(properties, styles, habits),
    heading === undefined ? undefined : makeElement('w:outlineLvl', { 'w:val': heading }),
    flag('w:contextualSpacing', joinsStyle),
    flag('w:keepNext', get('fo:keep-with-next') === 'always'),
    flag('w:keepLines', get('fo:keep-together') === 'always'),
    // Word files keep two lines together unless they say otherwise, OpenDocument ones only where they say so.
    makeElement('w:widowControl', { 'w:val': Number(get('fo:orphans') ?? 0) > 1 ? 1 : 0 }),
    flag('w:pageBreakBefore', beginsPage(properties)),
    get('style:snap-to-layout-grid') === 'false'
      ? makeElement('w:snapToGrid', { 'w:val': 0 })
      : undefined,
    flag('w:suppressLineNumbers', get('text:number-lines') === 'false'),
    flag('w:bidi', isLeftward),
    makeTabs(style, styles, habits.tabsFromIndent ? Number(indents.attributes['w:left']) : 0),
    list?.isNumbered ? makeNumbering(list) : undefined,
    makeElement('w:pBdr', {}, makeBorders(edged)),
    ground ? plainGround(ground) : undefined,
    // They give an empty paragraph its height.
    makeRunProperties(properties, styles),
  ])
}

function makeNumbering({ level, number }: ListPlace): XmlElement {
  return makeElement('w:numPr', {}, [
    makeElement('w:ilvl', { 'w:val': level }),
    makeElement('w:numId', { 'w:val': number }),
  ])
}

/** Whether a program made the style and numbered it, as "P12". */
export const isUnnamedStyle = (style: string | undefined) => /^M?P\d+$/.test(style ?? '')

/** The style that the author chose. What they changed besides is in a numbered one that is made from it. */
export function namedStyle(style: string | undefined, styles: OdfStyles): string | undefined {
  if (!isUnnamedStyle(style)) return style
  return styles.find('paragraph', style)?.attributes['style:parent-style-name'] ?? style
}

/**
 * The properties that count over those of the paragraph's list: what was changed for the paragraph alone. What its styles
 * with a name say only counts where one of them puts it in the list, up to that one, or where the list is an older one, whose
 * indents add to theirs.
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
    if (styles.find('paragraph', name)?.attributes['style:list-style-name']) break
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

function readIndents(properties: Properties): XmlElement {
  return makeIndents(
    readTwips(sideOf(properties, 'fo:margin', 'left')),
    readTwips(sideOf(properties, 'fo:margin', 'right')),
    readTwips(properties.get('fo:text-indent')),
  )
}

export function makeIndents(left = 0, right = 0, first = 0): XmlElement {
  return makeElement('w:ind', {
    'w:left': left,
    'w:right': right,
    ...(first < 0 ? { 'w:hanging': -first } : { 'w:firstLine': first }),
  })
}

/** Indents reach up to the border of a paragraph here, and up to its text in modern files. */
function makeRoomForLines({ name, attributes }: XmlElement, properties: Properties): XmlElement {
  const [left, right] = [roomOfLine(properties, 'left'), roomOfLine(properties, 'right')]
  const [before, after] = runsLeft(properties) ? [right, left] : [left, right]
  return makeElement(name, {
    ...attributes,
    'w:left': Number(attributes['w:left']) + before,
    'w:right': Number(attributes['w:right']) + after,
  })
}

const beginsPage = (properties: Properties) => properties.get('fo:break-before') === 'page'

function makeSpacing(
  properties: Properties,
  styles: OdfStyles,
  { hasSpaceAtTop, joinsLineRoom }: LayoutHabits,
): XmlElement {
  const spaceAt = (side: string) => readTwips(sideOf(properties, 'fo:margin', side)) ?? 0
  const above = beginsPage(properties) && !hasSpaceAtTop ? 0 : spaceAt('top')
  // Of this room and the space beside it, only the larger counts, and the lines have the room already.
  const lineRoom = joinsLineRoom ? readLineRoom(properties, styles) : 0
  const besideLines = (space: number) => (lineRoom > 0 ? Math.max(0, space - lineRoom) : space)
  return makeElement('w:spacing', {
    'w:before': besideLines(above),
    'w:after': besideLines(spaceAt('bottom')),
    ...readLineHeight(properties),
  })
}

/** `w:line` of a single line */
const singleLine = 240

function readLineHeight(properties: Properties): Record<string, string | number> {
  const height = properties.get('fo:line-height')
  const share = readShare(height)
  if (share !== undefined) return { 'w:line': Math.round(share * singleLine), 'w:lineRule': 'auto' }
  const exact = readTwips(height)
  if (exact) return { 'w:line': exact, 'w:lineRule': 'exact' }
  const least = readTwips(properties.get('style:line-height-at-least'))
  return least
    ? { 'w:line': least, 'w:lineRule': 'atLeast' }
    : { 'w:line': singleLine, 'w:lineRule': 'auto' }
}

/** `indent` is how far the stops' origin lies behind the margin, from which modern files measure them. 1/20 pt. */
function makeTabs(
  style: string | undefined,
  styles: OdfStyles,
  indent: number,
): XmlElement | undefined {
  const path = ['style:paragraph-properties', 'style:tab-stops']
  const stops = childrenNamed(styles.findIn('paragraph', style, path), 'style:tab-stop')
  if (stops.length === 0) return undefined
  return makeElement(
    'w:tabs',
    {},
    stops.map(({ attributes }) =>
      makeElement('w:tab', {
        'w:val': tabKinds.get(attributes['style:type'] ?? '') ?? 'left',
        'w:pos': indent + (readTwips(attributes['style:position']) ?? 0),
        'w:leader': leaderOf(attributes),
      }),
    ),
  )
}

/** The sign that fills a tab's room; older files only name the line that it makes. */
function leaderOf(stop: XmlElement['attributes']): string | undefined {
  const style = stop['style:leader-style'] ?? 'none'
  if (style === 'none') return undefined
  return leaders.get(stop['style:leader-text'] ?? '') ?? (style === 'dotted' ? 'dot' : 'underscore')
}

const leaders: ReadonlyMap<string, string> = new Map([
  ['.', 'dot'],
  ['-', 'hyphen'],
  ['_', 'underscore'],
  ['·', 'middleDot'],
])
