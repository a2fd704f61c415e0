/*
 * Translates the properties of an OpenDocument cell style into the fill, border and alignment
 * elements of a modern stylesheet. Each builder reads the same kind of properties and keeps no
 * state, so their order doesn't matter. What has no counterpart is passed on as undefined.
 */
import { stackedText } from '../../xlsx/styles/alignment.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { makeBorders } from '../borders.ts'
import { readColor, readLineWidth, readPt } from '../lengths.ts'
import type { Properties } from '../properties.ts'

const horizontal: ReadonlyMap<string, string> = new Map([
  ['start', 'left'],
  ['left', 'left'],
  ['center', 'center'],
  ['end', 'right'],
  ['right', 'right'],
  ['justify', 'justify'],
])
const vertical: ReadonlyMap<string, string> = new Map([
  ['top', 'top'],
  ['middle', 'center'],
  ['bottom', 'bottom'],
])
/** pt that one step of an indent takes */
const indentStep = 10

/** `s:fill`: the ground of a cell */
export function makeFill(properties: Properties): XmlElement {
  const color = readColor(properties.get('fo:background-color'))
  return makeElement('s:fill', {}, [
    makeElement('s:patternFill', { patternType: color ? 'solid' : 'none' }, [
      color ? makeElement('s:fgColor', { rgb: color }) : undefined,
    ]),
  ])
}

/** The grid draws every line alike, apart from its colour. */
export function makeCellBorders(properties: Properties): XmlElement {
  const sides = makeBorders(properties).map(({ name, attributes }) => {
    // The sides come in the `w:` vocabulary, where "auto" may stand for a colour. That is no RGB
    // value, so such a side gets no colour element.
    const color = attributes['w:color']
    return makeElement(name.replace('w:', 's:'), { style: 'thin' }, [
      color === 'auto' ? undefined : makeElement('s:color', { rgb: color }),
    ])
  })
  const down = properties.get('style:diagonal-tl-br') ?? 'none'
  const up = properties.get('style:diagonal-bl-tr') ?? 'none'
  // A line whose width can't be read counts as 0 wide, and so as absent.
  const [isDown, isUp] = [down, up].map(text => (readLineWidth(text) ?? 0) > 0)
  if (!isDown && !isUp) return makeElement('s:border', {}, sides)
  // Both diagonals share one element and thus one colour: that of the falling line if there are
  // both. It is the first word that reads as a colour, as in "1pt solid #ff0000".
  const rgb = (isDown ? down : up).split(/\s+/).map(readColor).find(Boolean)
  const line = makeElement('s:diagonal', { style: 'thin' }, [
    rgb ? makeElement('s:color', { rgb }) : undefined,
  ])
  const directions = { diagonalDown: isDown ? 1 : undefined, diagonalUp: isUp ? 1 : undefined }
  // The schema wants the diagonal after the four sides.
  return makeElement('s:border', directions, [...sides, line])
}

/** As modern files count: 1 to 90 degrees turn counterclockwise, 91 to 180 turn 1 to 90 clockwise. */
function readRotation(angle: string, direction: string): number | undefined {
  if (direction === 'ttb') return stackedText
  const degrees = Number.parseInt(angle, 10) || 0
  if (degrees > 0 && degrees <= 90) return degrees
  // 315 becomes 135, which is 45 clockwise, and 270 becomes 180. For 0 and for angles between 90
  // and 270 the text stays level.
  return degrees >= 270 && degrees < 360 ? 450 - degrees : undefined
}

/** Undefined where texts stand on the left and numbers on the right. */
function readHorizontal(get: (name: string) => string): string | undefined {
  if (get('style:repeat-content') === 'true') return 'fill'
  // A missing source counts as fixed too.
  const isFixed = get('style:text-align-source') !== 'value-type'
  return isFixed ? horizontal.get(get('fo:text-align')) : undefined
}

/** `s:alignment`: where the text stands in a cell, and how it runs */
export function makeAlignment(properties: Properties): XmlElement {
  const get = (name: string) => properties.get(name) ?? ''
  // The indent is in whole steps: 24pt give 2, while less than 5pt round to 0 and leave the
  // attribute undefined.
  return makeElement('s:alignment', {
    horizontal: readHorizontal(get),
    vertical: vertical.get(get('style:vertical-align')),
    wrapText: get('fo:wrap-option') === 'wrap' ? 1 : undefined,
    indent: Math.round((readPt(get('fo:margin-left')) ?? 0) / indentStep) || undefined,
    textRotation: readRotation(get('style:rotation-angle'), get('style:direction')),
    shrinkToFit: get('style:shrink-to-fit') === 'true' ? 1 : undefined,
  })
}
