/*
 * Builds the `w:pPr` of a paragraph from the properties of its style and its role in the text.
 * `makeParagraphProperties` reads the direction, ground and indents first, as several of the
 * elements depend on them, and then lists the elements, leaving undefined where one isn't wanted.
 * Spacing and line height have helpers of their own. The habits of the file decide whether borders
 * need room in the indents, where tabs are counted from, and how space above and between lines
 * counts.
 */
import { stretchedEnd } from '../../own-attributes.ts'
import { plainGround } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { makeBorders } from '../borders.ts'
import { readColor, readShare, readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { runsLeft } from '../runs-left.ts'
import { sideOf } from '../side-of.ts'
import { withGroundEdge } from './ground-edge.ts'
import type { LayoutHabits } from './layout-habits.ts'
import { readLineRoom } from './line-room.ts'
import { namedStyle } from './named-style.ts'
import { findIndents, type ListPlace, makeRoomForLines } from './paragraph-indents.ts'
import { makeRunProperties } from './run-properties.ts'
import { makeTabs } from './tab-stops.ts'

/** Programs write "start" for the left side, whichever way a text runs. In modern files it is where the text begins. */
const alignments: ReadonlyMap<string, readonly [usual: string, runningLeft: string]> = new Map([
  ['start', ['start', 'end']],
  ['left', ['start', 'end']],
  ['end', ['end', 'start']],
  ['right', ['end', 'start']],
  ['center', ['center', 'center']],
  ['justify', ['both', 'both']],
])

/**
 * What the properties alone don't tell. A heading of level 0 is a real one, so only undefined
 * means that there is none.
 */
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
  // A missing or unknown alignment gives undefined. Then there is no `w:jc`, and `lastLine` is
  // left out with it.
  const alignment = alignments.get(get('fo:text-align') ?? '')?.[isLeftward ? 1 : 0]
  const lastLine = get('fo:text-align-last') === 'justify' ? { [stretchedEnd]: 1 } : undefined
  const ground = readColor(get('fo:background-color'))
  // Indents and borders both use this, so that the room made for lines fits the lines that are
  // written.
  const edged = withGroundEdge(properties, ground)
  // Tabs take `w:left` from here as it is before any room for lines is added.
  const indents = findIndents(properties, style, list, styles)
  // The second name counts only where the first is missing: a "false" under the first one stands.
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

/**
 * Only for paragraphs that show a number. The others of an item get its indents alone, by
 * `findIndents`.
 */
function makeNumbering({ level, number }: ListPlace): XmlElement {
  return makeElement('w:numPr', {}, [
    makeElement('w:ilvl', { 'w:val': level }),
    makeElement('w:numId', { 'w:val': number }),
  ])
}

/**
 * Decides both the page break and whether the space above is dropped, so the two can't disagree.
 */
const beginsPage = (properties: Properties) => properties.get('fo:break-before') === 'page'

function makeSpacing(
  properties: Properties,
  styles: OdfStyles,
  { hasSpaceAtTop, joinsLineRoom }: LayoutHabits,
): XmlElement {
  const spaceAt = (side: string) => readTwips(sideOf(properties, 'fo:margin', side)) ?? 0
  // Space above a paragraph that begins a page is left out, unless the habits keep it.
  const above = beginsPage(properties) && !hasSpaceAtTop ? 0 : spaceAt('top')
  // Of this room and the space beside it, only the larger counts, and the lines have the room already.
  const lineRoom = joinsLineRoom ? readLineRoom(properties, styles) : 0
  // With a line room of 100, a space of 240 becomes 140, which makes 240 together; a space of 60
  // becomes 0, as the room is larger. Without line room, the space stays as it is.
  const besideLines = (space: number) => (lineRoom > 0 ? Math.max(0, space - lineRoom) : space)
  return makeElement('w:spacing', {
    'w:before': besideLines(above),
    'w:after': besideLines(spaceAt('bottom')),
    ...readLineHeight(properties),
  })
}

/** `w:line` of a single line */
const singleLine = 240

/**
 * The first that is found counts: a share of the usual height, a fixed height, a least height, and
 * else a single line.
 */
function readLineHeight(properties: Properties): Record<string, string | number> {
  const height = properties.get('fo:line-height')
  const share = readShare(height)
  // With "auto", the number counts 240ths of a line: a share of 1.5 gives 360.
  if (share !== undefined) return { 'w:line': Math.round(share * singleLine), 'w:lineRule': 'auto' }
  const exact = readTwips(height)
  // A height of 0 is passed over like a missing one, as an exact 0 would leave the lines no
  // height.
  if (exact) return { 'w:line': exact, 'w:lineRule': 'exact' }
  const least = readTwips(properties.get('style:line-height-at-least'))
  return least
    ? { 'w:line': least, 'w:lineRule': 'atLeast' }
    : { 'w:line': singleLine, 'w:lineRule': 'auto' }
}
