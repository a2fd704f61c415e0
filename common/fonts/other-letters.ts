import { measureFirst, type StandIn } from './device-fonts.ts'
import type { FittedFace } from './fitted-face.ts'
import { type FontFigures, halfWidth, hasHalfWidths } from './font-figures.ts'
import { boldCut } from './font-names.ts'
import { eastAsianRange, scripts } from './other-scripts.ts'
import { drawPersianDigits, persianDigitWidth } from './persian-digits.ts'
import { findScriptFont } from './script-stand-in.ts'

/** Noto's Naskh has these digits as Urdu writes them. */
const persianDigits = { range: 'U+6F0-6F9', lackedBy: /naskh/i }

/** Fonts of two series, such as "B Nazanin" and "2 Titr", have Persian digits in the places of Latin ones. */
const hasPersianDigits = /^[Bb2] +\p{L}|^B[A-Z]/u

/** Proportional Japanese fonts have narrower kana, and points without gaps. */
const closeSigns = '"palt"'
/** Browsers have two points in a row stand closer, which they would do twice where these have no gaps already. */
const closePoints = {
  range:
    'U+3001-3002, U+3008-3011, U+3014-301B, U+FF08-FF09, U+FF0C, U+FF0E, U+FF1A-FF1B, U+FF3B, U+FF3D, U+FF5B, U+FF5D',
  features: '"halt"',
}
/** Of fonts with all signs as wide as one letter, or half as wide: Latin letters, also those of Pinyin, and money */
const halfWidths = {
  range: 'U+20-7E, U+A2-A3, U+A5, U+C0-D6, U+D8-F6, U+F8-24F, U+251, U+261, U+20A9, U+20AC',
  features: '"hwid", "liga" 0',
}
/** Dashes, quotes, signs of mathematics, Greek and Cyrillic letters */
const fullWidths = {
  range:
    'U+A7-A8, U+B0-B1, U+B4, U+B6-B7, U+D7, U+F7, U+391-3C9, U+401-451, U+2014-2016, U+2018-2019, U+201C-201D, U+2025-2026, U+2030, U+2032-2033, U+2200-22FF',
  features: '"fwid"',
}

/** Nobody sees less, and each face takes time. */
const leastDifference = 0.02

/**
 * Latin letters with signs above them, as statistics have them, which usual fonts lack. The browser finds others, which are
 * half as large again beside those of small fonts.
 */
const markedLetters = {
  range: 'U+41-5A, U+61-7A, U+300-36F',
  normal: ['Noto Sans', 'Noto Sans Regular', 'Noto Serif', 'Noto Serif Regular'],
  bold: ['Noto Sans Bold', 'Noto Serif Bold'],
}
/** of the size at which Latin letters of usual fonts are drawn */
const smallFont = 0.8
/** of a letter in Arial, in 1/1000 of the font's size */
const usualWidth = 456

/** How the device draws what a font is made for beside Latin letters. */
export interface OtherLetters {
  /** for what the font of its usual Latin letters lacks */
  readonly marked: FittedFace | undefined
  /** the most important one last, as browsers ask them */
  readonly faces: readonly FittedFace[]
  /** The same font's Latin letters: those of East Asian fonts are often wider than usual. */
  readonly latin: StandIn | undefined
}

/** Undefined where the device has no such letters, or none that are bold. */
export function findOtherLetters(
  name: string,
  font: FontFigures,
  weight: 'normal' | 'bold',
): OtherLetters | undefined {
  const { script, width, wideSpace } = font.other!
  const { range, scaled, ...usual } = scripts[script]
  const isClose = script === 'ja' && width < usual.letter
  const features = isClose ? closeSigns : undefined
  const standIn = findScriptFont(script, font.kind === 'serif', weight, features)
  if (!standIn) return undefined
  const look = { source: standIn.source, weight, style: 'normal' } as const
  const scale = (width / usual.letter) * (usual.width / standIn.width)
  const isScaledApart = scaled !== undefined && Math.abs(scale - 1) >= leastDifference
  const hasNarrowLatin = hasHalfWidths(font) && hasNarrowForms(standIn.source)
  const faces: FittedFace[] = [
    ...(hasNarrowLatin
      ? [fullWidths, halfWidths].map(each => ({ ...look, ...each, scale: 1 }))
      : []),
    { ...look, features, range, scale: scaled ? 1 : scale },
    ...(isScaledApart ? [{ ...look, features, range: scaled, scale }] : []),
    ...(isClose ? [{ ...look, ...closePoints, scale: 1 }] : []),
    ...(wideSpace ? [{ ...look, range: 'U+3000', scale: wideSpace / usual.letter }] : []),
    ...(script === 'ar' ? digitsOf(name, font, weight, { ...standIn, scale }) : []),
  ]
  return {
    marked: findMarkedLetters(font, weight),
    faces,
    latin: range === eastAsianRange ? findLatinOf(standIn.source) : undefined,
  }
}

/**
 * For fonts whose usual letters are bold. Their stand-ins mostly lack Hebrew and Arabic ones, which the browser would take from a
 * font of usual weight: titles in two scripts would be half bold.
 */
export function findStrongLetters({ kind }: FontFigures): readonly FittedFace[] {
  const look = { weight: 'normal', style: 'normal', scale: 1 } as const
  return (['he', 'ar'] as const).flatMap(script => {
    const letters = findScriptFont(script, kind === 'serif', 'bold')
    return letters ? { ...look, source: letters.source, range: scripts[script].range } : []
  })
}

/** Digits of Arabic and Persian texts, where the font that `letters` are drawn in lacks the right ones. */
function digitsOf(
  name: string,
  { digits }: FontFigures,
  weight: 'normal' | 'bold',
  letters: Pick<StandIn, 'source' | 'width'> & { readonly scale: number },
): FittedFace[] {
  const look = { weight, style: 'normal' } as const
  const faces: FittedFace[] = []
  const plain = persianDigits.lackedBy.test(letters.source) && findScriptFont('ar', false, weight)
  if (plain && plain.source !== letters.source) {
    const { range } = persianDigits
    faces.push({
      ...look,
      source: plain.source,
      range,
      scale: (letters.scale * letters.width) / plain.width,
    })
  }
  if (hasPersianDigits.test(name)) {
    const source = drawPersianDigits(weight)
    const digitScale = (digits?.[0] ?? persianDigitWidth) / persianDigitWidth
    faces.push({ ...look, source, range: 'U+30-39', scale: digitScale })
  }
  return faces
}

function findMarkedLetters(
  { widths }: FontFigures,
  weight: 'normal' | 'bold',
): FittedFace | undefined {
  const width = widths[weight === 'bold' ? boldCut : 0]!
  if (width > smallFont * usualWidth) return undefined
  const source = markedLetters[weight].find(findLatinOf)
  if (!source) return undefined
  const scale = width / findLatinOf(source)!.width
  return { source, weight, style: 'normal', scale, range: markedLetters.range }
}

const latinStandIns = new Map<string, StandIn | undefined>()

function findLatinOf(source: string): StandIn | undefined {
  if (!latinStandIns.has(source)) latinStandIns.set(source, measureFirst([source]))
  return latinStandIns.get(source)
}

const narrowForms = new Map<string, boolean>()

/** Not all fonts have Latin letters of half the width. */
function hasNarrowForms(source: string): boolean {
  let hasThem = narrowForms.get(source)
  if (hasThem === undefined) {
    // These three are as wide as each other in narrow forms alone.
    const drawn = measureFirst([source], 'mil', { featureSettings: halfWidths.features })
    hasThem = Math.round(drawn?.width ?? 0) === halfWidth
    narrowForms.set(source, hasThem)
  }
  return hasThem
}
