import { showOpenSigns } from '../../fonts/open-signs.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readPt, readTwips, usualFontSize } from '../lengths.ts'
import { type OdfStyles, overlay, type Properties } from '../odf-styles.ts'
import { makeIndents } from './paragraph-properties.ts'
import { makeRunProperties } from './run-properties.ts'

/** By the formats that files number in, what Word files call them */
export const numberFormats: ReadonlyMap<string, string> = new Map([
  ['1', 'decimal'],
  ['a', 'lowerLetter'],
  ['A', 'upperLetter'],
  ['i', 'lowerRoman'],
  ['I', 'upperRoman'],
  ['أ, ب, ت, ...', 'arabicAlpha'],
  ['א, י, ק, ...', 'hebrew1'],
  ['א, ב, ג, ...', 'hebrew2'],
  ['ก, ข, ค, ...', 'thaiLetters'],
  ['क, ख, ग, ...', 'hindiVowels'],
  ['①, ②, ③, ...', 'decimalEnclosedCircle'],
  ['一, 二, 三, ...', 'chineseCounting'],
  ['壹, 贰, 叁, ...', 'chineseLegalSimplified'],
  ['壹, 貳, 參, ...', 'ideographLegalTraditional'],
])

export const isPicture = ({ name }: XmlElement) => name === 'text:list-level-style-image'

/** `picture` is the id of what stands in place of a sign, `tabStep` in 1/20 pt from one stop to the next. */
export function makeLevel(
  level: XmlElement,
  styles: OdfStyles,
  tabStep?: number,
  picture?: string,
): XmlElement {
  const { attributes } = level
  const number = Number(attributes['text:level']) || 1
  const sign = attributes['text:bullet-char'] ?? (isPicture(level) ? '•' : undefined)
  const bullet = sign && showOpenSigns(sign)
  const prefix = attributes['style:num-prefix'] ?? ''
  const suffix = attributes['style:num-suffix'] ?? ''
  const named = attributes['style:num-format']
  const format = named ? (numberFormats.get(named) ?? 'decimal') : undefined
  const shown = Math.min(Number(attributes['text:display-levels']) || 1, number)
  const numbers = Array.from({ length: shown }, (_, index) => `%${number - shown + index + 1}`)
  // Newer files write the whole text: "%1%.%2%)".
  const whole = attributes['loext:num-list-format']?.replace(/(%\d+)%/g, '$1')
  const text = format ? (whole ?? prefix + numbers.join('.') + suffix) : prefix + suffix
  const distance = distanceOf(level)
  const value = (name: string, content: string | number) => makeElement(name, { 'w:val': content })
  const own = childElement(level, 'style:text-properties')?.attributes ?? {}
  const look = overlay(
    styles.changesOf('text', attributes['text:style-name']),
    new Map(Object.entries(own)),
  )
  const properties = makeRunProperties(picture ? overlay(look, sizeOfPicture(level)) : look, styles)
  return makeElement('w:lvl', { 'w:ilvl': number - 1 }, [
    value('w:start', attributes['text:start-value'] ?? 1),
    value('w:numFmt', bullet ? 'bullet' : (format ?? 'none')),
    value('w:lvlText', bullet ?? text),
    ...(picture ? [value('w:lvlPicBulletId', picture)] : []),
    value('w:lvlJc', alignmentOf(level)),
    value('w:suff', followerOf(level)),
    distance ? makeElement('w:legacy', { 'w:legacy': 1, 'w:legacySpace': distance }) : undefined,
    makeElement('w:pPr', {}, [stopBehindNumber(level, tabStep), readLevelIndents(level)]),
    bullet ? asSign(properties) : properties,
  ])
}

/** Of bold and slanted texts, signs before them have the colour and size alone. */
const asSign = (look: XmlElement): XmlElement => {
  const missing = ['w:b', 'w:i'].filter(name => !childElement(look, name))
  const off = missing.map(name => makeElement(name, { 'w:val': 0 }))
  return { ...look, children: [...look.children, ...off] }
}

/** of a sign's size, that a picture in its place is high and wide */
const pictureShare = 0.75

function sizeOfPicture(level: XmlElement): Properties {
  const place = placeOf(level)
  const sides = ['fo:width', 'fo:height'].map(side => readPt(place[side]) ?? 0)
  const size = Math.max(...sides) / pictureShare
  // Larger signs would part the lines, which pictures don't.
  return new Map(size > 0 && size < usualFontSize ? [['fo:font-size', `${size}pt`]] : [])
}

function alignmentOf(level: XmlElement): string {
  return placeOf(level)['fo:text-align'] === 'end' ? 'right' : 'left'
}

/** The least of them all. Modern files have text begin at a stop where they say nothing of a distance. */
const noDistance = 1

/** Older files keep a distance between a number and its text, in 1/20 pt. */
function distanceOf(level: XmlElement): number | undefined {
  if (hasLabel(level)) return undefined
  return Math.max(noDistance, readTwips(placeOf(level)['text:min-label-distance']) ?? 0)
}

/** What stands between a number and its text. In older files that follows at once if the number has no room. */
function followerOf(level: XmlElement): string {
  const label = labelOf(level)
  if (label) {
    const follower = label['text:label-followed-by'] ?? ''
    return follower === 'space' || follower === 'nothing' ? follower : 'tab'
  }
  const room = readTwips(placeOf(level)['text:min-label-width']) ?? 0
  return room > 0 || distanceOf(level) !== noDistance ? 'tab' : 'nothing'
}

/**
 * Where the text behind a number begins that reaches beyond the indent: at the stop of the level, or at the next one where
 * the number is longer than that.
 */
function stopBehindNumber(level: XmlElement, tabStep = 0): XmlElement | undefined {
  const label = labelOf(level)
  if (!label) return undefined
  const left = Number(readLevelIndents(level).attributes['w:left'] ?? 0)
  const own = readTwips(label['text:list-tab-stop-position'])
  const steps = Math.floor(Math.max(0, (own ?? left) - left) / tabStep) + 1
  const stops = [own, tabStep > 0 ? left + steps * tabStep : undefined].filter(Boolean)
  if (stops.length === 0) return undefined
  const makeStop = (stop?: number) => makeElement('w:tab', { 'w:val': 'left', 'w:pos': stop })
  return makeElement('w:tabs', {}, stops.map(makeStop))
}

/** `w:ind` of a level's items. Files write it in one of two ways. */
export function readLevelIndents(level: XmlElement): XmlElement {
  const label = labelOf(level)
  if (label) {
    return makeIndents(readTwips(label['fo:margin-left']), 0, readTwips(label['fo:text-indent']))
  }
  const place = placeOf(level)
  const width = readTwips(place['text:min-label-width']) ?? 0
  return makeIndents((readTwips(place['text:space-before']) ?? 0) + width, 0, -width)
}

/** Newer files say where the text of an item stands; in older ones, its number comes on top of its own indent. */
export const hasLabel = (level: XmlElement): boolean => labelOf(level) !== undefined

function labelOf(level: XmlElement): XmlElement['attributes'] | undefined {
  const properties = childElement(level, 'style:list-level-properties')
  return childElement(properties, 'style:list-level-label-alignment')?.attributes
}

const placeOf = (level: XmlElement): XmlElement['attributes'] =>
  childElement(level, 'style:list-level-properties')?.attributes ?? {}
