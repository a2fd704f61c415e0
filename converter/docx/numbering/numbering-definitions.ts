import { clamp } from 'es-toolkit'
import { maxStart } from '#office/schema/lists/formats/max-start.ts'
import type { Theme } from '../../drawing/theme.ts'
import { isSymbolFont } from '../../fonts/symbol-fonts.ts'
import { childElement, childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { hasOn, propertyValue, readPx, wholeNumber } from '../property-values.ts'
import type { Palette } from '../styles/palette.ts'
import {
  type NumberingReference,
  type ParagraphProperties,
  readParagraphProperties,
} from '../styles/paragraph-properties.ts'
import { type RunProperties, readRunProperties } from '../styles/run-properties.ts'
import type { StyleSheet } from '../styles/style-sheet.ts'
import { levelCount } from '../text-limits.ts'

/** Characters of a level's text, which is drawn with each item. People write fewer than ten. */
const longestText = 255

/** How many lists in a row may leave their levels to the next one. In damaged files they lead in a circle. */
const mostLinks = 10

/** How the numbers of one level look and count. */
export interface NumberingLevel {
  /** as the level says; where a list begins, its `starts` tell */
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
  /** The paragraph style that stands for this level: its paragraphs needn't name the level themselves. */
  readonly styleId?: string
  readonly paragraph: ParagraphProperties
  readonly run: RunProperties
}

export interface NumberingDefinition {
  readonly id: string
  /** Definitions of one family count on together. */
  readonly family: string
  /** Equal for definitions whose levels look the same. */
  readonly look: string
  readonly levels: readonly NumberingLevel[]
  /** The number with which each level begins in this list: the level's own `start`, or another one. */
  readonly starts: readonly number[]
  /** The levels that begin anew when this definition is used for the first time. */
  readonly restarts: readonly number[]
}

/** The lists that paragraphs and styles refer to. */
export class NumberingDefinitions {
  readonly #palette: Palette
  readonly #theme: Theme
  readonly #styles: StyleSheet
  readonly #pictures: ReadonlyMap<string, string>
  readonly #families = new Map<string, XmlElement>()
  readonly #instances = new Map<string, XmlElement>()
  readonly #definitions = new Map<string, NumberingDefinition | undefined>()

  /** `pictures` are those that lists have as bullets, by id. */
  constructor(
    root: XmlElement | undefined,
    styles: StyleSheet,
    palette: Palette,
    theme: Theme,
    pictures: ReadonlyMap<string, string>,
  ) {
    this.#styles = styles
    this.#pictures = pictures
    this.#palette = palette
    this.#theme = theme
    for (const family of childrenNamed(root, 'w:abstractNum')) {
      this.#families.set(family.attributes['w:abstractNumId'] ?? '', family)
    }
    for (const instance of childrenNamed(root, 'w:num')) {
      this.#instances.set(instance.attributes['w:numId'] ?? '', instance)
    }
  }

  find(id: string | undefined): NumberingDefinition | undefined {
    // 0 takes the numbering away that a style gives.
    if (id === undefined || id === '0') return undefined
    if (!this.#definitions.has(id)) this.#definitions.set(id, this.#read(id))
    return this.#definitions.get(id)
  }

  /** The level that a reference means; in a style it is the one that names the style. */
  levelOf(
    reference: NumberingReference | undefined,
    styleId: string | undefined,
  ): { definition: NumberingDefinition; index: number; level: NumberingLevel } | undefined {
    const definition = this.find(reference?.id)
    if (!definition) return undefined
    const linked = styleId ? definition.levels.findIndex(level => level.styleId === styleId) : -1
    const index = reference?.level ?? Math.max(linked, 0)
    const level = definition.levels[index]
    return level && { definition, index, level }
  }

  #read(id: string): NumberingDefinition | undefined {
    const instance = this.#instances.get(id)
    const family = this.#familyOf(instance)
    if (!instance || !family) return undefined
    const familyLevels = new Map<number, XmlElement>()
    for (const level of childrenNamed(family.element, 'w:lvl')) addLevel(familyLevels, level)
    const levels = new Map(familyLevels)
    const restarts = new Map<number, number>()
    let hasOwnLook = false
    for (const override of childrenNamed(instance, 'w:lvlOverride')) {
      const index = wholeNumber(override.attributes['w:ilvl']) ?? -1
      const level = childElement(override, 'w:lvl')
      if (level) {
        levels.set(index, level)
        hasOwnLook = true
      }
      const start = wholeNumber(propertyValue(override, 'w:startOverride'))
      if (start !== undefined) restarts.set(index, start)
    }
    const read = Array.from({ length: levelCount }, (_, index) =>
      this.#readLevel(levels.get(index), familyLevels.get(index)),
    )
    return {
      id,
      family: family.id,
      look: hasOwnLook ? `n${id}` : `f${family.id}`,
      levels: read,
      starts: read.map(({ start }, index) => clamp(restarts.get(index) ?? start, 0, maxStart)),
      restarts: [...restarts.keys()].filter(index => index >= 0 && index < levelCount),
    }
  }

  /** A family may leave its levels to a numbering style, which refers to another list. */
  #familyOf(instance: XmlElement | undefined): { id: string; element: XmlElement } | undefined {
    let current = instance
    for (let steps = 0; current && steps < mostLinks; steps++) {
      const id = propertyValue(current, 'w:abstractNumId') ?? ''
      const element = this.#families.get(id)
      const link = propertyValue(element, 'w:numStyleLink')
      if (!element || link === undefined) return element && { id, element }
      const style = this.#styles.find(link, 'numbering')
      current = this.#instances.get(style?.paragraph.numbering?.id ?? '')
    }
    return undefined
  }

  /** `ofFamily` says where the numbers start if the level is an instance's own and doesn't say it. */
  #readLevel(element: XmlElement | undefined, ofFamily: XmlElement | undefined): NumberingLevel {
    const picture = propertyValue(element, 'w:lvlPicBulletId')
    const text = readableText(propertyValue(element, 'w:lvlText') ?? '')
    const run = readRunProperties(childElement(element, 'w:rPr'), this.#palette, this.#theme)
    const isBullet = picture !== undefined || isSign(text, run.latinFont)
    return {
      start:
        wholeNumber(propertyValue(element, 'w:start') ?? propertyValue(ofFamily, 'w:start')) ?? 0,
      format: isBullet ? 'bullet' : readFormat(element),
      text: picture === undefined ? text : '•',
      picture: picture === undefined ? undefined : this.#pictures.get(picture),
      alignsRight: /^(right|end)$/.test(propertyValue(element, 'w:lvlJc') ?? ''),
      restartsAfter: wholeNumber(propertyValue(element, 'w:lvlRestart')),
      plainNumbers: hasOn(element, 'w:isLgl'),
      follower: readFollower(element),
      gap: readPx(childElement(element, 'w:legacy')?.attributes['w:legacySpace']) || undefined,
      styleId: propertyValue(element, 'w:pStyle'),
      paragraph: readParagraphProperties(childElement(element, 'w:pPr'), this.#palette),
      run,
    }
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

function addLevel(levels: Map<number, XmlElement>, level: XmlElement): void {
  const index = wholeNumber(level.attributes['w:ilvl'])
  if (index !== undefined) levels.set(index, level)
}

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
