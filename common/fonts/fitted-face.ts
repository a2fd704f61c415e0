import { dataUrl } from '../pictures/data-address.ts'
import { localSource } from './device-fonts.ts'
import type { FontFigures } from './font-figures.ts'
import { quoteFontName } from './quote-font-name.ts'

/** How a font of the device is drawn that stands in for another one, or for some of its letters. */
export interface FittedFace {
  /** its full name, or the font itself where it is one of ours */
  readonly source: string | Uint8Array<ArrayBuffer>
  readonly weight: 'normal' | 'bold'
  readonly style: 'normal' | 'italic'
  /** of its letters, 1 being their usual size */
  readonly scale: number
  /** the code points that it is for, as style sheets write them */
  readonly range?: string
  /** features of the font that are on for this face, such as its narrow signs, as style sheets write them */
  readonly features?: string
}

/** Whatever its scale, its lines are as high as those of the font that it is drawn for. */
export function toFontFace(name: string, font: FontFigures, face: FittedFace): FontFace {
  const { ascent, descent, gap } = sharesOf(font, face)
  const { source } = face
  return new FontFace(name, typeof source === 'string' ? localSource(source) : source, {
    weight: face.weight,
    style: face.style,
    sizeAdjust: `${100 * face.scale}%`,
    ascentOverride: ascent,
    descentOverride: descent,
    lineGapOverride: gap,
    ...(face.range && { unicodeRange: face.range }),
    ...(face.features && { featureSettings: face.features }),
  } as FontFaceDescriptors)
}

/** Like `toFontFace`, as a rule of a style sheet. */
export function toFontRule(name: string, font: FontFigures, face: FittedFace): string {
  const { ascent, descent, gap } = sharesOf(font, face)
  const { source } = face
  const address =
    typeof source === 'string' ? localSource(source) : `url(${dataUrl(source, 'font/ttf')})`
  const rest = [
    face.range && `;unicode-range:${face.range}`,
    face.features && `;font-feature-settings:${face.features}`,
  ]
  return `@font-face{font-family:${quoteFontName(name)};src:${address};font-weight:${face.weight};font-style:${face.style};size-adjust:${100 * face.scale}%;ascent-override:${ascent};descent-override:${descent};line-gap-override:${gap}${rest.filter(Boolean).join('')}}`
}

/** In per cent of the scaled letters, as browsers ask for them; figures are in 1/1000 of the font's size. */
function sharesOf(font: FontFigures, { scale }: FittedFace) {
  const share = (length: number) => `${length / 10 / scale}%`
  return { ascent: share(font.ascent), descent: share(font.descent), gap: share(font.gap) }
}
