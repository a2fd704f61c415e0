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
    0x0800,
    (draft, value) => {
      draft.isDeleted = value.u8(0) !== 0
    },
  ],
  [
    0x0855,
    (draft, value) => {
      draft.isSign = value.u8(0) !== 0
    },
  ],
  [
    0x6a03,
    (draft, value) => {
      draft.dataPlace = value.u32(0)
      draft.isSign = true
    },
  ],
  [
    0x0806,
    (draft, value) => {
      draft.isFormData = value.u8(0) !== 0
    },
  ],
  [
    0x080a,
    (draft, value) => {
      draft.isObject = value.u8(0) !== 0
    },
  ],
  [
    0x6a09,
    (draft, value) => {
      const name = draft.context.fonts[value.u16(0)] ?? ''
      const code = value.u16(2).toString(16)
      draft.symbol = makeElement('w:sym', { 'w:font': name, 'w:char': code })
      draft.isSign = true
    },
  ],
  // Back to the style
  [
    0x2a33,
    draft => {
      draft.properties.clear()
      draft.style = undefined
    },
  ],
  [
    0x4a30,
    (draft, value) => {
      draft.style = value.u16(0)
      draft.properties.setValue('w:rStyle', styleId(draft.style))
    },
  ],
  [0x0835, toggle('w:b')],
  [0x0836, toggle('w:i')],
  [0x0837, toggle('w:strike')],
  [0x0838, toggle('w:outline')],
  [0x0839, toggle('w:shadow')],
  [0x083a, toggle('w:smallCaps')],
  [0x083b, toggle('w:caps')],
  [0x083c, toggle('w:vanish')],
  [0x0854, toggle('w:imprint')],
  [0x0858, toggle('w:emboss')],
  [0x085c, toggle('w:bCs')],
  [0x085d, toggle('w:iCs')],
  [0x2a53, flag('w:dstrike')],
  [
    0x2a34,
    ({ properties }, value) => properties.setValue('w:em', emphasisMarks[value.u8(0)] ?? 'none'),
  ],
  [0x085a, flag('w:rtl')],
  [0x0882, flag('w:cs')],
  [
    0x2a3e,
    ({ properties }, value) => properties.setValue('w:u', underlines.get(value.u8(0)) ?? 'single'),
  ],
  [0x6877, ({ properties }, value) => properties.set('w:u', { 'w:color': readColor(value) })],
  [
    0x2a48,
    ({ properties }, value) =>
      properties.setValue('w:vertAlign', scripts[value.u8(0)] ?? 'baseline'),
  ],
  // 1/2 pt above the line, or below it
  [0x4845, ({ properties }, value) => properties.setValue('w:position', value.i16(0))],
  [0x4a43, size('w:sz')],
  [0x4a61, size('w:szCs')],
  // Each of the two languages has an older code and a newer one.
  [0x486d, language],
  [0x4873, language],
  [0x486e, eastAsianLanguage],
  [0x4874, eastAsianLanguage],
  // 1/20 pt between the letters
  [0x8840, ({ properties }, value) => properties.setValue('w:spacing', value.i16(0))],
  // percent of the letters' usual width
  [0x4852, size('w:w')],
  // 1/2 pt from which on letters are kerned
  [0x484b, size('w:kern')],
  [0x4a4f, font('w:ascii')],
  [0x4a50, font('w:eastAsia')],
  [0x4a51, font('w:hAnsi')],
  [0x4a5e, font('w:cs')],
  [
    0x286f,
    ({ properties }, value) =>
      properties.set('w:rFonts', { 'w:hint': value.u8(0) === 1 ? 'eastAsia' : 'default' }),
  ],
  [0x2a42, ({ properties }, value) => properties.setValue('w:color', numberedColor(value.u8(0)))],
  [0x6870, ({ properties }, value) => properties.setValue('w:color', readColor(value))],
  [
    0x2a0c,
    ({ properties }, value) => properties.setValue('w:highlight', highlightName(value.u8(0))),
  ],
  [0x4866, ({ properties }, value) => properties.set('w:shd', readShortShading(value))],
  [0xca71, ({ properties }, value) => properties.set('w:shd', readShading(value))],
  [0x6865, border(readShortBorder)],
  [0xca72, border(readBorder)],
])
