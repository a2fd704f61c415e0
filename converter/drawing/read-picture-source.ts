import type { Size } from '#common/size.ts'
import type { OfficePackage } from '../container/office-package.ts'
import { imageSize } from '../images/image-size.ts'
import { localChild } from '../xml/local-name.ts'
import { childElement, childrenNamed, descendant, type XmlElement } from '../xml/xml-element.ts'
import { type DrawingSource, findPart } from './drawing-source.ts'
import type { Crop, PictureSource, Tiles } from './figure.ts'
import { readPictureLook } from './read-picture-look.ts'
import { readPx, readShare } from './read-values.ts'
import { readThemeClasses } from './theme-classes.ts'
import { shareUnit, unitsFromShare } from './units.ts'

/** Reads a `blipFill`: undefined for a picture that the file only links to. */
export function readPictureSource(
  fill: XmlElement | undefined,
  source: DrawingSource,
): PictureSource | undefined {
  const blip = childElement(fill, 'a:blip')
  const drawn = blip && findDrawnPart(blip, source)
  const part = drawn ?? (blip && findPart(source, blip.attributes['r:embed']))
  if (!blip || !part) return undefined
  const styles = drawn && readThemeClasses(drawn, source)
  return {
    name: source.images.nameOf(part, undefined, styles),
    ...(/\.jpe?g$/i.test(part) && { isOpaque: true }),
    crop: readCrop(fill),
    ...readPictureLook(blip, source),
    ...readTiles(fill, part, source),
  }
}

const knownSizes = new WeakMap<OfficePackage, Map<string, Size | undefined>>()

/** Unpacking a large picture takes long, and many shapes may be filled with the same one. */
function sizeOfPart(part: string, file: OfficePackage): Size | undefined {
  const known = knownSizes.get(file) ?? new Map<string, Size | undefined>()
  knownSizes.set(file, known)
  if (!known.has(part)) {
    const bytes = file.readBytes(part)
    known.set(part, bytes && imageSize(bytes))
  }
  return known.get(part)
}

/** Empty where the fill doesn't repeat its picture, or the picture's size can't be read. */
function readTiles(
  fill: XmlElement | undefined,
  part: string,
  source: DrawingSource,
): { tiles?: Tiles } {
  const tile = childElement(fill, 'a:tile')?.attributes
  const size = tile && sizeOfPart(part, source.package)
  if (!size) return {}
  const { sx = '100000', sy = '100000', tx, ty } = tile
  const tiles = {
    width: Math.max(1, size.width * readShare(sx)),
    height: Math.max(1, size.height * readShare(sy)),
    left: readPx(tx),
    top: readPx(ty),
  }
  return { tiles }
}

/** A picture of pixels may have the SVG drawing that it was made from beside it. */
function findDrawnPart(blip: XmlElement, source: DrawingSource): string | undefined {
  for (const extension of childrenNamed(childElement(blip, 'a:extLst'), 'a:ext')) {
    const drawn = localChild(extension, 'svgBlip')
    const part = drawn && findPart(source, drawn.attributes['r:embed'])
    if (part) return part
  }
  return undefined
}

/** Shares of a picture at both ends of its width or height */
interface Ends {
  readonly start: number
  readonly end: number
}

function readCrop(fill: XmlElement | undefined): Crop | undefined {
  const cut = childElement(fill, 'a:srcRect')?.attributes
  const inset = descendant(fill, 'a:stretch', 'a:fillRect')?.attributes
  const across = cropAlong(
    { start: readShare(cut?.l), end: readShare(cut?.r) },
    { start: readShare(inset?.l), end: readShare(inset?.r) },
  )
  const down = cropAlong(
    { start: readShare(cut?.t), end: readShare(cut?.b) },
    { start: readShare(inset?.t), end: readShare(inset?.b) },
  )
  return makeCrop(across.start, down.start, across.end, down.end)
}

/** Takes shares of the picture; undefined where nothing or everything is cut away. */
export function makeCrop(l: number, t: number, r: number, b: number): Crop | undefined {
  if (!(l || t || r || b)) return undefined
  const crop = {
    l: unitsFromShare(l),
    t: unitsFromShare(t),
    r: unitsFromShare(r),
    b: unitsFromShare(b),
  }
  // Asked of the rounded numbers, as the rest of the picture is found by dividing by what they leave.
  return crop.l + crop.r < shareUnit && crop.t + crop.b < shareUnit ? crop : undefined
}

/** What is cut away when the rest of the picture fills the shape but for an inset. */
function cropAlong(cut: Ends, inset: Ends): Ends {
  const filled = 1 - inset.start - inset.end
  if (filled <= 0) return cut
  const scale = (1 - cut.start - cut.end) / filled
  return { start: cut.start - inset.start * scale, end: cut.end - inset.end * scale }
}
