import type { XmlElement } from '../../xml/xml-element.ts'
import { contrastOfGain } from '../color/contrast.ts'
import { type DrawingSource, findPart } from '../drawing-source.ts'
import type { PictureSource } from '../figure.ts'
import type { PictureLook, Recoloring } from '../read-picture-look.ts'
import { makeCrop } from '../read-picture-source.ts'
import { readVmlColor } from './read-vml-color.ts'
import { readFraction, readVmlFlag } from './read-vml-values.ts'

/** The relationship of the picture that `v:imagedata` or a fill shows; undefined without one. */
export const pictureIdOf = (image: XmlElement | undefined): string | undefined =>
  image?.attributes['r:id'] ?? image?.attributes['o:relid']

/** Reads `v:imagedata`, or the picture of a fill. */
export function readVmlPicture(
  image: XmlElement | undefined,
  source: DrawingSource,
): PictureSource | undefined {
  const part = findPart(source, pictureIdOf(image))
  if (!image || !part) return undefined
  const cut = (side: string) => readFraction(image.attributes[`crop${side}`], 0)
  return {
    name: source.images.nameOf(part),
    crop: makeCrop(cut('left'), cut('top'), cut('right'), cut('bottom')),
    ...readLook(image.attributes),
  }
}

/** What is done to the colours of a picture. Watermarks, for example, are washed out. */
function readLook({
  chromakey,
  grayscale,
  bilevel,
  gain,
  blacklevel,
}: XmlElement['attributes']): PictureLook {
  const recolorings: Recoloring[] = []
  if (chromakey) {
    const color = { color: readVmlColor(chromakey, '#ffffff'), opacity: 1 }
    recolorings.push({ kind: 'clear', color })
  }
  if (readVmlFlag(grayscale, false)) recolorings.push({ kind: 'grey' })
  if (readVmlFlag(bilevel, false)) recolorings.push({ kind: 'twoTone', threshold: 0.5 })
  const contrast = contrastOfGain(Math.max(0, readFraction(gain, 1)))
  // From -0.5 to 0.5, where newer files count from -1 to 1.
  const brightness = 2 * readFraction(blacklevel, 0)
  if (contrast !== 0 || brightness !== 0) {
    recolorings.push({ kind: 'light', brightness, contrast })
  }
  return recolorings.length > 0 ? { recolorings } : {}
}
