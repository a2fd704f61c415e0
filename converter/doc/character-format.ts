import type { BinaryView } from '../container/binary-view.ts'
import { languageOfNumber } from '../in-capitals.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { eastAsianLanguageOf } from './east-asian-languages.ts'
import {
  highlightName,
  noBorder,
  numberedColor,
  readBorder,
  readColor,
  readShading,
  readShortBorder,
  readShortShading,
} from './look-values.ts'
import { characterCodes } from './modifier-codes.ts'
import { applyModifiers, type ModifierReader } from './modifiers.ts'
import { PropertySet } from './property-set.ts'
import { styleId } from './style-id.ts'

/** How characters look, and what they stand for. */
export interface CharacterFormat {
  /** `w:rPr` */
  readonly properties: XmlElement
  /** They aren't text but stand for pictures, notes and the like. */
  readonly isSign: boolean
  readonly isDeleted: boolean
  /** Where the file describes the picture or the form blank that the character stands for */
  readonly dataPlace?: number
  readonly isFormData: boolean
  /** Whether the place is the number of an object instead, whose picture follows. */
  readonly isObject: boolean
  /** drawn in place of the character */
  readonly symbol?: XmlElement
}

/** What the format of characters refers to. */
export interface CharacterContext {
  /** by number */
  readonly fonts: readonly string[]
  /** Whether styles have this on, such as `w:b`: that of the paragraph, or `own`, that of the characters, if there is one. */
  isOn(toggle: string, own: number | undefined): boolean
}

interface Draft {
  readonly context: CharacterContext
  readonly properties: PropertySet
  /** the number of the characters' own style */
  style?: number
  isSign: boolean
  isDeleted: boolean
  dataPlace?: number
  isFormData: boolean
  isObject: boolean
  symbol?: XmlElement
}

export function readCharacterFormat(
  lists: readonly BinaryView[],
  context: CharacterContext,
): CharacterFormat {
  const properties = new PropertySet()
  const draft: Draft = {
    context,
    properties,
    isSign: false,
    isDeleted: false,
    isFormData: false,
    isObject: false,
  }
  applyModifiers(lists, readers, draft)
  return {
    properties: makeElement('w:rPr', {}, properties.toElements()),
    isSign: draft.isSign,
    isDeleted: draft.isDeleted,
    dataPlace: draft.dataPlace,
    isFormData: draft.isFormData,
    isObject: draft.isObject,
    symbol: draft.symbol,
  }
}

type Reader = ModifierReader<Draft>

const likeStyle = 0x80
const unlikeStyle = 0x81

/** For what is on, off, as the styles have it, or the opposite of that. */
function toggle(name: string): Reader {
  return ({ properties, context, style }, value) => {
    const state = value.u8(0)
    if (state === likeStyle) properties.delete(name)
    else properties.setFlag(name, state === unlikeStyle ? !context.isOn(name, style) : state !== 0)
  }
}

const flag =
  (name: string): Reader =>
  ({ properties }, value) =>
    properties.setFlag(name, value.u8(0) !== 0)

const font =
  (script: string): Reader =>
  ({ properties, context }, value) => {
    const name = context.fonts[value.u16(0)]
    if (name) properties.set('w:rFonts', { [script]: name })
  }

const size =
  (name: string): Reader =>
  ({ properties }, value) =>
    properties.setValue(name, value.u16(0))

const border =
  (read: typeof readBorder): Reader =>
  ({ properties }, value) =>
    properties.set('w:bdr', (read(value, 0, 'w:bdr') ?? noBorder('w:bdr')).attributes)

const language: Reader = ({ properties }, value) =>
  properties.setValue('w:lang', languageOfNumber(value.u16(0)))

const eastAsianLanguage: Reader = ({ properties }, value) => {
  const language = eastAsianLanguageOf(value.u16(0))
  if (language) properties.set('w:lang', { 'w:eastAsia': language })
}

const scripts = ['baseline', 'superscript', 'subscript']

/** By their numbers. All others are plain lines. */
const underlines: ReadonlyMap<number, string> = new Map([
  [0, 'none'],
  [3, 'double'],
  [4, 'dotted'],
  [7, 'dash'],
  [9, 'dotDash'],
  [10, 'dotDotDash'],
  [11, 'wave'],
  [20, 'dottedHeavy'],
  [23, 'dashedHeavy'],
  [25, 'dashDotHeavy'],
  [26, 'dashDotDotHeavy'],
  [27, 'wavyHeavy'],
  [39, 'dashLong'],
  [43, 'wavyDouble'],
  [55, 'dashLongHeavy'],
])

/** Small signs at each letter, by their numbers. */
const emphasisMarks = ['none', 'dot', 'comma', 'circle', 'underDot']

/** by the code of a modifier */
const readers: ReadonlyMap<number, Reader> = new Map<number, Reader>([
  [
    characterCodes.deleted,
    (draft, value) => {
      draft.isDeleted = value.u8(0) !== 0
    },
  ],
  [
    characterCodes.isSign,
    (draft, value) => {
      draft.isSign = value.u8(0) !== 0
    },
  ],
  [
    characterCodes.dataPlace,
    (draft, value) => {
      draft.dataPlace = value.u32(0)
      draft.isSign = true
    },
  ],
  [
    characterCodes.isFormData,
    (draft, value) => {
      draft.isFormData = value.u8(0) !== 0
    },
  ],
  [
    characterCodes.isObject,
    (draft, value) => {
      draft.isObject = value.u8(0) !== 0
    },
  ],
  [
    characterCodes.symbol,
    (draft, value) => {
      const name = draft.context.fonts[value.u16(0)] ?? ''
      const code = value.u16(2).toString(16)
      draft.symbol = makeElement('w:sym', { 'w:font': name, 'w:char': code })
      draft.isSign = true
    },
  ],
  // Back to the style
  [
    characterCodes.likeStyle,
    draft => {
      draft.properties.clear()
      draft.style = undefined
    },
  ],
  [
    characterCodes.style,
    (draft, value) => {
      draft.style = value.u16(0)
      draft.properties.setValue('w:rStyle', styleId(draft.style))
    },
  ],
  [characterCodes.bold, toggle('w:b')],
  [characterCodes.italic, toggle('w:i')],
  [characterCodes.struck, toggle('w:strike')],
  [characterCodes.outlined, toggle('w:outline')],
  [characterCodes.shadowed, toggle('w:shadow')],
  [characterCodes.smallCapitals, toggle('w:smallCaps')],
  [characterCodes.capitals, toggle('w:caps')],
  [characterCodes.hidden, toggle('w:vanish')],
  [characterCodes.engraved, toggle('w:imprint')],
  [characterCodes.embossed, toggle('w:emboss')],
  [characterCodes.complexBold, toggle('w:bCs')],
  [characterCodes.complexItalic, toggle('w:iCs')],
  [characterCodes.doublyStruck, flag('w:dstrike')],
  [
    characterCodes.emphasis,
    ({ properties }, value) => properties.setValue('w:em', emphasisMarks[value.u8(0)] ?? 'none'),
  ],
  [characterCodes.rightToLeft, flag('w:rtl')],
  [characterCodes.complexScript, flag('w:cs')],
  [
    characterCodes.underline,
    ({ properties }, value) => properties.setValue('w:u', underlines.get(value.u8(0)) ?? 'single'),
  ],
  [
    characterCodes.underlineColor,
    ({ properties }, value) => properties.set('w:u', { 'w:color': readColor(value) }),
  ],
  [
    characterCodes.script,
    ({ properties }, value) =>
      properties.setValue('w:vertAlign', scripts[value.u8(0)] ?? 'baseline'),
  ],
  // 1/2 pt above the line, or below it
  [
    characterCodes.position,
    ({ properties }, value) => properties.setValue('w:position', value.i16(0)),
  ],
  [characterCodes.size, size('w:sz')],
  [characterCodes.complexSize, size('w:szCs')],
  // Each of the two languages has an older code and a newer one.
  [characterCodes.olderLanguage, language],
  [characterCodes.language, language],
  [characterCodes.olderEastAsianLanguage, eastAsianLanguage],
  [characterCodes.eastAsianLanguage, eastAsianLanguage],
  // 1/20 pt between the letters
  [
    characterCodes.spacing,
    ({ properties }, value) => properties.setValue('w:spacing', value.i16(0)),
  ],
  // percent of the letters' usual width
  [characterCodes.width, size('w:w')],
  // 1/2 pt from which on letters are kerned
  [characterCodes.kernedFrom, size('w:kern')],
  [characterCodes.latinFont, font('w:ascii')],
  [characterCodes.eastAsianFont, font('w:eastAsia')],
  [characterCodes.otherFont, font('w:hAnsi')],
  [characterCodes.complexFont, font('w:cs')],
  [
    characterCodes.fontHint,
    ({ properties }, value) =>
      properties.set('w:rFonts', { 'w:hint': value.u8(0) === 1 ? 'eastAsia' : 'default' }),
  ],
  [
    characterCodes.numberedColor,
    ({ properties }, value) => properties.setValue('w:color', numberedColor(value.u8(0))),
  ],
  [
    characterCodes.color,
    ({ properties }, value) => properties.setValue('w:color', readColor(value)),
  ],
  [
    characterCodes.highlight,
    ({ properties }, value) => properties.setValue('w:highlight', highlightName(value.u8(0))),
  ],
  [
    characterCodes.olderShading,
    ({ properties }, value) => properties.set('w:shd', readShortShading(value)),
  ],
  [characterCodes.shading, ({ properties }, value) => properties.set('w:shd', readShading(value))],
  [characterCodes.olderBorder, border(readShortBorder)],
  [characterCodes.border, border(readBorder)],
])
