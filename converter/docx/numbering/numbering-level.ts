import type { Theme } from '../../drawing/theme.ts'
import { isSymbolFont } from '../../fonts/symbol-fonts.ts'
import { childElement, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { hasOn, propertyValue, readPx, wholeNumber } from '../property-values.ts'
import type { Palette } from '../styles/palette.ts'
import {
  type ParagraphProperties,
  readParagraphProperties,
} from '../styles/paragraph-properties.ts'
import { type RunProperties, readRunProperties } from '../styles/run-properties.ts'
import { levelCount } from '../text-limits.ts'

/** Characters of a level's text, which is drawn with each item. People write fewer than ten. */
const longestText = 255

/** How the numbers of one level look and count. */
export interface NumberingLevel {
  /** as the level says; where a list begins, the `starts` of its `NumberingDefinition` tell */
  readonly start: number
  readonly format: string
  /** with "%1" to "%9" for the numbers of the levels */
  readonly text: string
  /** the name of a picture that stands in the place of the text */
  readonly picture?: string
  readonly alignsRight: boolean
  /** Items of so many levels, from the topmost on, have numbers of this one begin anew: 0 for none, undefined for all above. */
  readonly restartsAfter?: number
  /** All numbers in the text are shown as 1, 2, 3. */
  readonly plainNumbers: boolean
  /** what stands between the number and the text */
  readonly follower: 'tab' | 'space' | 'nothing'
  /** px between the number and the text at least, in lists of old programs: these have no tab stop there. */
  readonly gap?: number
  /** px that the number has for itself at least, with the `gap` behind it */
  readonly room?: number
  /** The paragraph style that stands for this level: its paragraphs needn't name the level themselves. */
  readonly styleId?: string
  readonly paragraph: ParagraphProperties
  readonly run: RunProperties
}

/** What levels refer to. */
export interface LevelSource {
  readonly palette: Palette
  readonly theme: Theme
  /** the pictures that lists have as bullets, by id */
  readonly pictures: ReadonlyMap<string, string>
}

/** `ofFamily` says where the numbers start if the level is an instance's own and doesn't say it. */
export function readLevel(
  element: XmlElement | undefined,
  ofFamily: XmlElement | undefined,
  { palette, theme, pictures }: LevelSource,
): NumberingLevel {
  const picture = propertyValue(element, 'w:lvlPicBulletId')
  const text = readableText(propertyValue(element, 'w:lvlText') ?? '')
  const run = readRunProperties(childElement(element, 'w:rPr'), palette, theme)
  const isBullet = picture !== undefined || isSign(text, run.latinFont)
  const legacy = childElement(element, 'w:legacy')?.attributes ?? {}
  return {
    start:
      wholeNumber(propertyValue(element, 'w:start') ?? propertyValue(ofFamily, 'w:start')) ?? 0,
    format: isBullet ? 'bullet' : readFormat(element),
    text: picture === undefined ? text : '•',
    picture: picture === undefined ? undefined : pictures.get(picture),
    alignsRight: /^(right|end)$/.test(propertyValue(element, 'w:lvlJc') ?? ''),
    restartsAfter: wholeNumber(propertyValue(element, 'w:lvlRestart')),
    plainNumbers: hasOn(element, 'w:isLgl'),
    follower: readFollower(element),
    gap: readPx(legacy['w:legacySpace']) || undefined,
    room: readPx(legacy['w:legacyIndent']),
    styleId: propertyValue(element, 'w:pStyle'),
    paragraph: readParagraphProperties(childElement(element, 'w:pPr'), palette),
    run,
  }
}

/** Number formats that came later than the others are examples ("α, β, γ, ..."), with a usual format for older programs. */
const laterFormats = new Map([
  ['α', 'greekLower'],
  ['Α', 'greekUpper'],
  ['а', 'russianLower'],
  ['А', 'russianUpper'],
  ['01', 'decimalZero'],
  ['001', 'decimalZero3'],
  ['0001', 'decimalZero4'],
  ['00001', 'decimalZero5'],
])

function readFormat(level: XmlElement | undefined): string {
  const later = descendant(level, 'mc:AlternateContent', 'mc:Choice', 'w:numFmt')
  const element = later ?? childElement(level, 'w:numFmt')
  const [first = ''] = element?.attributes['w:format']?.split(',') ?? []
  return laterFormats.get(first) ?? propertyValue(level, 'w:numFmt') ?? 'decimal'
}

function readFollower(level: XmlElement | undefined): NumberingLevel['follower'] {
  const name = propertyValue(level, 'w:suff')
  return name === 'space' || name === 'nothing' ? name : 'tab'
}

/** Whether a level shows a symbol font's sign and no number, whatever it is said to count in. */
const isSign = (text: string, font: string | undefined): boolean =>
  /^[\uf020-\uf0ff]$/.test(text) || (text.length === 1 && isSymbolFont(font))

/** Whether the level shows a marker at all; without one its items are ordinary paragraphs. */
export function hasMarker(level: NumberingLevel): boolean {
  if (level.format === 'none') return level.text.replace(/%\d/g, '').trim() !== ''
  return level.text.trim() !== ''
}

/**
 * Whether the text begins where its number ends, without a tab between them. Pictures, and numbers that are aligned to the
 * right, have a place of their own before the text.
 */
export const isBesideText = ({ follower, picture, alignsRight }: NumberingLevel): boolean =>
  follower !== 'tab' && picture === undefined && !alignsRight

/** Whether only the tab behind its bullet is seen, which leads the first line to where the others begin. */
export const hasBlankBullet = ({ format, text, follower }: NumberingLevel): boolean =>
  format === 'bullet' && text !== '' && text.trim() === '' && follower === 'tab'

/**
 * The text of a level, cut to what is readable. It shows no more numbers than there are levels, as each may be a whole
 * sentence.
 */
function readableText(text: string): string {
  let numbers = 0
  return text
    .slice(0, longestText)
    .replace(/%[1-9]/g, number => (++numbers > levelCount ? '' : number))
}
