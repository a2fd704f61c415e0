import { measuringContext } from '../measuring-context.ts'
import { namedCssFont } from './css-font.ts'
import { quoteFontName } from './quote-font-name.ts'

/** Its letters, digits and signs are about as frequent as in any English text. */
const sample =
  'Dear Mr. Baker, In March 2016 we sent you the Report on Safety (No. 48) that your Company had asked for. Please let us know by 27 May whether it was of any help.'

/** The share of spaces among the characters of `sample`. */
export const shareOfSpaces = (sample.split(' ').length - 1) / sample.length
const digits = '0123456789'
/** The share of digits among the characters of `sample`. */
export const shareOfDigits =
  [...sample].filter(letter => digits.includes(letter)).length / sample.length

/**
 * px. No text has this size: a worker goes on drawing a name and size in the font that it first found for them, even when
 * another one has got that name since.
 */
export const trialSize = 997

/** A font of the device, measured. */
export interface StandIn {
  /** its full name, as `localSource` takes it */
  readonly source: string
  /** of a letter in the measured text, in 1/1000 of the font's size */
  readonly width: number
  /** of a space, likewise */
  readonly space: number
  /** of a digit, likewise */
  readonly digit: number
  /** of an underscore, likewise */
  readonly underscore: number
}

/** The first of these fonts that the device has. */
export function measureFirst(
  sources: readonly string[],
  text: string = sample,
  look?: FontFaceDescriptors,
): StandIn | undefined {
  for (const source of sources) {
    const found = measureIn(source, look, font => ({
      source,
      width: measureSample(font, text),
      space: measureSample(font, ' '),
      digit: measureSample(font, digits),
      underscore: measureSample(font, '_'),
    }))
    if (found && found.width > 0) return found
  }
  return undefined
}

/** Whether a font of the device has the letters of English texts: others take the place of those that it lacks. */
export function hasLatin(source: string): boolean {
  const widths = measureIn(source, undefined, font =>
    ['serif', 'monospace'].map(next => measureSample(`${font}, ${next}`)),
  )
  return widths !== undefined && isAsWide(widths[0]!, widths[1]!)
}

/** `measure` gets the CSS font. Undefined where the device has no font with this full name. */
function measureIn<T>(
  source: string,
  look: FontFaceDescriptors | undefined,
  measure: (font: string) => T,
): T | undefined {
  const fonts = pageFonts()
  if (!fonts) return undefined
  const family = `Unfitted ${source}${look?.featureSettings ?? ''}`.replaceAll('"', '')
  const face = new FontFace(family, localSource(source), look)
  if (!isLoaded(face)) return undefined
  fonts.add(face)
  const measured = measure(namedCssFont(trialSize, family))
  fonts.delete(face)
  return measured
}

/** Whether the device has one of the fonts that the face names: these are there as soon as they are asked for. */
export function isLoaded(face: FontFace): boolean {
  face.load().catch(() => {})
  return face.status === 'loaded'
}

/** The width of a letter in `font`, which has the trial size, in 1/1000 of that. */
export function measureSample(font: string, text: string = sample): number {
  const context = measuringContext()
  if (!context) return 0
  context.font = font
  return (1000 * context.measureText(text).width) / (trialSize * text.length)
}

/**
 * Whether two measures of one text can be in the same font. Browsers may round the widths of letters to whole pixels for one
 * list of fonts and not for another that they met earlier, even where both lead to the same letters.
 */
export function isAsWide(one: number, other: number): boolean {
  return Math.abs(one - other) <= mostRounded
}

/** of a letter, in 1/1000 of the font's size: half a pixel */
const mostRounded = 500 / trialSize

export function localSource(name: string): string {
  return `local(${quoteFontName(name)})`
}

export function pageFonts(): FontFaceSet | undefined {
  if (typeof FontFace === 'undefined') return undefined
  // Workers have their own.
  return (globalThis as { fonts?: FontFaceSet }).fonts ?? globalThis.document?.fonts
}
