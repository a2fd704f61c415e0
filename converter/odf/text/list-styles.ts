import { showOpenSigns } from '../../fonts/open-signs.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import { readPt, readTwips, usualFontSize } from '../lengths.ts'
import { type OdfStyles, overlay, type Properties } from '../odf-styles.ts'
import { deepestLevel, outlineName } from './headings.ts'
import { type ListPlace, makeIndents } from './paragraph-properties.ts'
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

/** pt from one level to the next */
const usualStep = 18
const levelCount = deepestLevel + 1

/** Lists that no style describes have bullets. */
const usualStyle = makeElement(
  'text:list-style',
  {},
  Array.from({ length: levelCount }, (_, level) =>
    makeElement(
      'text:list-level-style-bullet',
      { 'text:level': level + 1, 'text:bullet-char': '•' },
      [
        makeElement('style:list-level-properties', {
          'text:space-before': `${(level + 1) * usualStep}pt`,
          'text:min-label-width': `${usualStep}pt`,
        }),
      ],
    ),
  ),
)

interface NumberedList {
  readonly style: XmlElement
  /** The level that begins anew with the list: that of its first item, unless it is known before. */
  restart: number | undefined
  /** what it begins with, if not as its style says */
  readonly start: number | undefined
  /** the list whose items these are, which only look different */
  readonly counted?: NumberedList
  /** Which of its looks the first item has. */
  first?: NumberedList
}

/** Gives lists their numbers, and writes what each looks like. */
export class ListNumbering {
  readonly #styles: OdfStyles
  /** the definition of each list style that is used */
  readonly #definitions = new Map<XmlElement, number>()
  readonly #lists: NumberedList[] = []
  /** the number of the list that was begun last with each style */
  readonly #latest = new Map<XmlElement, number>()
  /** the numbers of each list's other looks, by style */
  readonly #looks = new Map<NumberedList, Map<XmlElement, number>>()
  #headings: number | undefined

  constructor(styles: OdfStyles) {
    this.#styles = styles
  }

  /** Begins a list, or one that goes on with `start`. Undefined for a style that says nothing of lists. */
  start(name: string | undefined, level?: number, start?: number): number | undefined {
    const style = this.#find(name)
    return style && this.#begin({ style, restart: level, start })
  }

  /** The list with this style that was begun last. */
  last(name: string | undefined): number | undefined {
    const style = this.#find(name)
    return style && this.#latest.get(style)
  }

  /** The same list with the look of another style, if that is known. */
  withLook(number: number, name: string | undefined): number {
    const style = this.#find(name)
    const list = this.#lists[number - 1]!
    const counted = list.counted ?? list
    if (!style || style === list.style) return number
    const looks = this.#looks.get(counted) ?? new Map<XmlElement, number>()
    this.#looks.set(counted, looks)
    const known = looks.get(style)
    if (known) return known
    const look = this.#lists.push({ style, restart: undefined, start: undefined, counted })
    looks.set(style, look)
    return look
  }

  /** For items that neither their list nor their own style says anything of. */
  get usual(): number {
    return (
      this.#latest.get(usualStyle) ??
      this.#begin({ style: usualStyle, restart: undefined, start: undefined })
    )
  }

  placeAt(number: number, level: number): ListPlace {
    const style = elements(this.#lists[number - 1]!.style)[level]
    const isOlder = style !== undefined && !hasLabel(style)
    return { number, level, isNumbered: true, indents: style && readLevelIndents(style), isOlder }
  }

  placeBelow(number: number, level: number): ListPlace {
    const place = this.placeAt(number, level)
    const left = Number(place.indents?.attributes['w:left'] ?? 0)
    return { ...place, isNumbered: false, indents: makeIndents(left) }
  }

  /** Hears of each item in its order. */
  addItem(number: number, level: number): void {
    const list = this.#lists[number - 1]!
    const counted = list.counted ?? list
    counted.restart ??= level
    counted.first ??= list
  }

  /** The list that all headings are items of, where those of this level have numbers. */
  ofHeadings(level: number): number | undefined {
    // Older files have no name for it.
    const style =
      this.#styles.find('text:outline-style', outlineName) ??
      this.#styles.find('text:outline-style', '')
    if (!style || !elements(style)[level]?.attributes['style:num-format']) return undefined
    this.#headings ??= this.#begin({ style, restart: undefined, start: undefined })
    return this.#headings
  }

  /** The next heading of this level has the number `start`. */
  restartHeadings(level: number, start: number): void {
    const number = this.ofHeadings(level)
    const list = number && this.#lists[number - 1]
    if (list) this.#headings = this.#begin({ style: list.style, restart: level, start })
  }

  /**
   * `addPicture` gives the id by which the part refers to a picture. `tabStep` is how far the stops are apart that count
   * from a paragraph's indent, in 1/20 pt.
   */
  makePart(addPicture: DrawingParts['addPicture'], tabStep?: number): XmlElement {
    const pictures = new Set<string>()
    const makeLevels = (style: XmlElement) =>
      elements(style).map(level => {
        const picture = isPicture(level) && addPicture(level.attributes['xlink:href'] ?? '')
        if (!picture) return makeLevel(level, this.#styles, tabStep)
        pictures.add(picture)
        return makeLevel(level, this.#styles, tabStep, picture)
      })
    const definitions = [...this.#definitions].map(([style, id]) =>
      makeElement('w:abstractNum', { 'w:abstractNumId': id }, makeLevels(style)),
    )
    const lists = this.#lists.map((list, index) => {
      const { style, counted = list } = list
      const looks = list === counted ? [] : makeLevels(style).map(overrideLevel)
      return makeElement('w:num', { 'w:numId': index + 1 }, [
        makeElement('w:abstractNumId', { 'w:val': this.#definitions.get(counted.style) }),
        ...looks,
        (counted.first ?? counted) === list ? overrideStart(counted, style) : undefined,
      ])
    })
    const bullets = [...pictures].map(makePictureBullet)
    return makeElement('w:numbering', {}, [...bullets, ...definitions, ...lists])
  }

  #begin(list: NumberedList): number {
    const { style } = list
    if (!this.#definitions.has(style)) this.#definitions.set(style, this.#definitions.size + 1)
    const number = this.#lists.push(list)
    this.#latest.set(style, number)
    return number
  }

  #find(name: string | undefined): XmlElement | undefined {
    const style = name ? this.#styles.find('text:list-style', name) : undefined
    return style && withAllLevels(style)
  }
}

const complete = new WeakMap<XmlElement, XmlElement>()

/** Programs may describe only the level that they use, and count from the text's edge. The others have usual numbers. */
function withAllLevels(style: XmlElement): XmlElement {
  const known = complete.get(style)
  if (known) return known
  const levels = new Map(elements(style).map(level => [level.attributes['text:level'], level]))
  const all = Array.from({ length: Math.max(levelCount, levels.size) }, (_, index) => {
    return levels.get(String(index + 1)) ?? usualLevel(index + 1)
  })
  const made = { ...style, children: all }
  complete.set(style, made)
  return made
}

function usualLevel(level: number): XmlElement {
  const left = `${(level + 1) * usualStep}pt`
  const place = { 'fo:margin-left': left, 'fo:text-indent': `-${usualStep}pt` }
  const label = { 'text:label-followed-by': 'listtab', ...place }
  const attributes = { 'text:level': level, 'style:num-format': '1', 'style:num-suffix': '.' }
  return makeElement('text:list-level-style-number', attributes, [
    makeElement('style:list-level-properties', {}, [
      makeElement('style:list-level-label-alignment', label),
    ]),
  ])
}

const overrideLevel = (level: XmlElement) =>
  makeElement('w:lvlOverride', { 'w:ilvl': level.attributes['w:ilvl'] }, [level])

function overrideStart({ restart = 0, start }: NumberedList, style: XmlElement): XmlElement {
  const usual = elements(style)[restart]?.attributes['text:start-value'] ?? 1
  return makeElement('w:lvlOverride', { 'w:ilvl': restart }, [
    makeElement('w:startOverride', { 'w:val': start ?? usual }),
  ])
}

const isPicture = ({ name }: XmlElement) => name === 'text:list-level-style-image'

/** Levels refer to a picture as their part does. */
function makePictureBullet(id: string): XmlElement {
  const image = makeElement('v:imagedata', { 'r:id': id })
  return makeElement('w:numPicBullet', { 'w:numPicBulletId': id }, [
    makeElement('w:pict', {}, [makeElement('v:shape', {}, [image])]),
  ])
}

function makeLevel(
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
  const { attributes = {} } = childElement(level, 'style:list-level-properties') ?? {}
  const sides = ['fo:width', 'fo:height'].map(side => readPt(attributes[side]) ?? 0)
  const size = Math.max(...sides) / pictureShare
  // Larger signs would part the lines, which pictures don't.
  return new Map(size > 0 && size < usualFontSize ? [['fo:font-size', `${size}pt`]] : [])
}

function alignmentOf(level: XmlElement): string {
  const properties = childElement(level, 'style:list-level-properties')
  const alignment = properties?.attributes['fo:text-align']
  return alignment === 'end' ? 'right' : 'left'
}

/** Older files keep a distance between a number and its text, in 1/20 pt. */
function distanceOf(level: XmlElement): number {
  const properties = childElement(level, 'style:list-level-properties')
  if (childElement(properties, 'style:list-level-label-alignment')) return 0
  // Modern files have text begin at a stop where they say nothing of a distance.
  return Math.max(1, readTwips(properties?.attributes['text:min-label-distance']) ?? 0)
}

/** What stands between a number and its text. In older files that follows at once if the number has no room. */
function followerOf(level: XmlElement): string {
  const properties = childElement(level, 'style:list-level-properties')
  const label = childElement(properties, 'style:list-level-label-alignment')
  if (label) return followers.get(label.attributes['text:label-followed-by'] ?? '') ?? 'tab'
  const room = readTwips(properties?.attributes['text:min-label-width']) ?? 0
  return room > 0 || distanceOf(level) > 1 ? 'tab' : 'nothing'
}

const followers: ReadonlyMap<string, string> = new Map([
  ['space', 'space'],
  ['nothing', 'nothing'],
])

/** Where the text behind a number begins that reaches beyond the indent. */
function stopBehindNumber(level: XmlElement, tabStep: number | undefined): XmlElement | undefined {
  const properties = childElement(level, 'style:list-level-properties')
  const label = childElement(properties, 'style:list-level-label-alignment')
  if (!label) return undefined
  const left = Number(readLevelIndents(level).attributes['w:left'] ?? 0)
  const own = readTwips(label.attributes['text:list-tab-stop-position'])
  const stop = own ?? (tabStep && left + tabStep)
  if (!stop) return undefined
  return makeElement('w:tabs', {}, [makeElement('w:tab', { 'w:val': 'left', 'w:pos': stop })])
}

/** Newer files say where the text of an item stands; in older ones, its number comes on top of its own indent. */
function hasLabel(level: XmlElement): boolean {
  const properties = childElement(level, 'style:list-level-properties')
  return childElement(properties, 'style:list-level-label-alignment') !== undefined
}

/** `w:ind` of a level's items. Files write it in one of two ways. */
function readLevelIndents(level: XmlElement): XmlElement {
  const properties = childElement(level, 'style:list-level-properties')
  const label = childElement(properties, 'style:list-level-label-alignment')?.attributes
  if (label) {
    return makeIndents(readTwips(label['fo:margin-left']), 0, readTwips(label['fo:text-indent']))
  }
  const { attributes = {} } = properties ?? {}
  const width = readTwips(attributes['text:min-label-width']) ?? 0
  return makeIndents((readTwips(attributes['text:space-before']) ?? 0) + width, 0, -width)
}
