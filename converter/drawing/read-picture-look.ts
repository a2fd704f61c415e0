import { localName } from '../xml/local-name.ts'
import { childElement, elements, type XmlElement } from '../xml/xml-element.ts'
import { type PaintColor, toShare } from './color/paint-color.ts'
import { type ColorSource, readColor } from './color/read-color.ts'
import { readShare } from './read-values.ts'

/** What is done to the colours of a picture, in this order. */
export type Recoloring =
  | { readonly kind: 'grey' }
  /** black and white, parted at this share of full light */
  | { readonly kind: 'twoTone'; readonly threshold: number }
  /** from the dark colour to the light one, by how light each point is */
  | { readonly kind: 'duotone'; readonly dark: PaintColor; readonly light: PaintColor }
  /** All points of this colour become transparent. */
  | { readonly kind: 'clear'; readonly color: PaintColor }
  /** Shares from -1 to 1; the greatest brightness makes black white. */
  | { readonly kind: 'light'; readonly brightness: number; readonly contrast: number }

export interface PictureLook {
  /** 0 to 1 */
  readonly opacity?: number
  readonly recolorings?: readonly Recoloring[]
}

/** Reads the effects that stand in `a:blip`. */
export function readPictureLook(blip: XmlElement, source: ColorSource): PictureLook {
  const recolorings = elements(blip).flatMap(effect => readRecoloring(effect, source) ?? [])
  const fade = childElement(blip, 'a:alphaModFix')
  const opacity = fade && toShare(readShare(fade.attributes.amt ?? '100000'))
  return {
    ...(opacity !== undefined && opacity < 1 && { opacity }),
    ...(recolorings.length && { recolorings }),
  }
}

function readRecoloring(effect: XmlElement, source: ColorSource): Recoloring | undefined {
  switch (localName(effect)) {
    case 'grayscl':
      return { kind: 'grey' }
    case 'biLevel':
      return { kind: 'twoTone', threshold: readShare(effect.attributes.thresh) }
    case 'duotone': {
      const [dark, light] = elements(effect).map(color =>
        readColor({ name: '', attributes: {}, children: [color] }, source),
      )
      return dark && light && { kind: 'duotone', dark, light }
    }
    case 'clrChange': {
      const from = readColor(childElement(effect, 'a:clrFrom'), source)
      const to = readColor(childElement(effect, 'a:clrTo'), source)
      return from && to?.opacity === 0 ? { kind: 'clear', color: from } : undefined
    }
    case 'lum': {
      const { bright, contrast } = effect.attributes
      return { kind: 'light', brightness: readShare(bright), contrast: readShare(contrast) }
    }
    default:
      return undefined
  }
}
