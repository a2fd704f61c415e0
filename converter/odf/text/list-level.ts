import { showOpenSigns } from '../../fonts/open-signs.ts'
import { property } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readPt, readTwips, usualFontSize } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { overlay, type Properties } from '../properties.ts'
import { makeIndents } from './paragraph-indents.ts'
import { makeRunProperties } from './run-properties.ts'
import { stopBeyond } from './usual-stops.ts'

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

interface LevelNeeds {
  /** 1/20 pt between the usual tab stops, if text behind long numbers goes to one of these */
  readonly tabStep: number | undefined
  /** the id of the picture that stands in place of a sign */
  readonly picture: string | undefined
}

export function makeLevel(
  level: XmlElement,
  styles: OdfStyles,
  { tabStep, picture }: LevelNeeds,
): XmlElement {
  const { attributes } = level
  const sign = attributes['text:bullet-char'] ?? (isPicture(level) ? '•' : undefined)
  const bullet = sign && showOpenSigns(sign)
  const own = childElement(level, 'style:text-properties')?.attributes ?? {}
  const look = overlay(
    styles.changesOf('text', attributes['text:style-name']),
    new Map(Object.entries(own)),
  )
  const properties = makeRunProperties(picture ? overlay(look, sizeOfPicture(level)) : look, styles)
  return makeElement('w:lvl', { 'w:ilvl': numberOf(level) - 1 }, [
    property('w:start', attributes['text:start-value'] ?? 1),
    property('w:numFmt', bullet ? 'bullet' : (formatOf(level) ?? 'none')),
    property('w:lvlText', bullet ?? textOf(level)),
    ...(picture ? [property('w:lvlPicBulletId', picture)] : []),
    property('w:lvlJc', alignmentOf(level)),
    property('w:suff', followerOf(level)),
    hasLabel(level)
      ? undefined
      : makeElement('w:legacy', {
          'w:legacy': 1,
          'w:legacySpace': distanceOf(level),
          'w:legacyIndent': readTwips(placeOf(level)['text:min-label-width']) ?? 0,
        }),
    makeElement('w:pPr', {}, [stopBehindNumber(level, tabStep), readLevelIndents(level)]),
    bullet ? asSign(properties) : properties,
  ])
}

/** counted from 1 */
const numberOf = ({ attributes }: XmlElement) => Number(attributes['text:level']) || 1

/** Undefined for a level without numbers. */
function formatOf({ attributes }: XmlElement): string | undefined {
  const format = attributes['style:num-format']
  return format ? (numberFormats.get(format) ?? 'decimal') : undefined
}

/** What stands before an item: "%1.%2)" has the numbers of two levels. */
function textOf(level: XmlElement): string {
  const { attributes } = level
  const prefix = attributes['style:num-prefix'] ?? ''
  const suffix = attributes['style:num-suffix'] ?? ''
  if (!formatOf(level)) return prefix + suffix
  // Newer files write the whole text: "%1%.%2%)".
  const whole = attributes['loext:num-list-format']
  if (whole !== undefined) return whole.replace(/(%\d+)%/g, '$1')
  const number = numberOf(level)
  const shown = Math.min(Number(attributes['text:display-levels']) || 1, number)
  const numbers = Array.from({ length: shown }, (_, index) => `%${number - shown + index + 1}`)
  return prefix + numbers.join('.') + suffix
}

/** Signs aren't bold or slanted as the text behind them, unless their own style says so. */
const asSign = (look: XmlElement): XmlElement => {
  const missing = ['w:b', 'w:i'].filter(name => !childElement(look, name))
  const off = missing.map(name => property(name, 0))
  return { ...look, children: [...look.children, ...off] }
}

/** How large a picture is in the place of a sign, as a share of the sign's size */
const pictureShare = 0.75

function sizeOfPicture(level: XmlElement): Properties {
  const place = placeOf(level)
  const sides = ['fo:width', 'fo:height'].map(side => readPt(place[side]) ?? 0)
  const size = Math.max(...sides) / pictureShare
  // A larger sign would make its line higher, which pictures don't.
  return new Map(size > 0 && size < usualFontSize ? [['fo:font-size', `${size}pt`]] : [])
}

function alignmentOf(level: XmlElement): string {
  return placeOf(level)['fo:text-align'] === 'end' ? 'right' : 'left'
}

/** Stands for no distance at all: for 0, modern files have the text begin at the next tab stop. */
const noDistance = 1

/** 1/20 pt that older files keep between a number and its text, at least `noDistance` */
const distanceOf = (level: XmlElement): number =>
  Math.max(noDistance, readTwips(placeOf(level)['text:min-label-distance']) ?? 0)

/** What stands between a number and its text. In older files that follows at once if the number has no room. */
function followerOf(level: XmlElement): string {
  const label = labelOf(level)
  if (label) {
    const follower = label['text:label-followed-by'] ?? ''
    return follower === 'space' || follower === 'nothing' ? follower : 'tab'
  }
  const room = readTwips(placeOf(level)['text:min-label-width']) ?? 0
  return room > 0 || distanceOf(level) > noDistance ? 'tab' : 'nothing'
}

/**
 * Where the text behind a number begins that reaches beyond the indent: at the stop of the level, or at the next one where
 * the number is longer than that.
 */
function stopBehindNumber(level: XmlElement, tabStep = 0): XmlElement | undefined {
  const label = labelOf(level)
  if (!label) return undefined
  const left = Number(readLevelIndents(level).attributes['w:left'] ?? 0)
  const own = readStop(level)
  const stops = own ? [own] : []
  if (tabStep > 0) stops.push(stopBeyond(own, left, tabStep))
  if (stops.length === 0) return undefined
  const makeStop = (stop: number) => makeElement('w:tab', { 'w:val': 'left', 'w:pos': stop })
  return makeElement('w:tabs', {}, stops.map(makeStop))
}

/** 1/20 pt from the margin to the stop that a level names for the text behind its numbers */
export const readStop = (level: XmlElement): number | undefined =>
  readTwips(labelOf(level)?.['text:list-tab-stop-position'])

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

/** Whether a level says where the text of its items stands. In older files, it says how much room their numbers take. */
export const hasLabel = (level: XmlElement): boolean => labelOf(level) !== undefined

function labelOf(level: XmlElement): XmlElement['attributes'] | undefined {
  const properties = childElement(level, 'style:list-level-properties')
  return childElement(properties, 'style:list-level-label-alignment')?.attributes
}

const placeOf = (level: XmlElement): XmlElement['attributes'] =>
  childElement(level, 'style:list-level-properties')?.attributes ?? {}
