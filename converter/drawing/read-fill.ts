import { localName } from '../xml/local-name.ts'
import { elements, type XmlElement } from '../xml/xml-element.ts'
import type { PaintColor } from './color/paint-color.ts'
import { type ColorSource, readColor } from './color/read-color.ts'
import type { DrawingSource } from './drawing-source.ts'
import { type BlendedPaint, type Fill, isPicture } from './figure.ts'
import { readGradient } from './read-gradient.ts'
import { readPattern } from './read-pattern.ts'
import { readPictureSource } from './read-picture-source.ts'
import { readFlag } from './read-values.ts'

/** The fill among the children of a shape's properties or of a theme's list. */
export function findFill(parent: XmlElement | undefined): XmlElement | undefined {
  return parent && elements(parent).find(child => fillNames.has(localName(child)))
}

const fillNames: ReadonlySet<string> = new Set([
  'noFill',
  'solidFill',
  'gradFill',
  'pattFill',
  'blipFill',
  'grpFill',
])

/** Reads one fill element; `group` is what the shape's group is filled with. */
export function readFill(fill: XmlElement | undefined, source: DrawingSource, group?: Fill): Fill {
  if (!fill) return undefined
  if (localName(fill) === 'blipFill') {
    const picture = readPictureSource(fill, source)
    const isWhole = !picture?.crop && !picture?.tiles
    const isUpright = isWhole && !readFlag(fill.attributes.rotWithShape ?? '1')
    return picture && isUpright ? { ...picture, isUpright } : picture
  }
  return localName(fill) === 'grpFill' ? group : readPaint(fill, source)
}

/** The colours of a fill. For a gradient or pattern, `color` is the plain colour that comes nearest to it. */
export function readPaint(
  fill: XmlElement | undefined,
  source: ColorSource,
): PaintColor | BlendedPaint | undefined {
  if (!fill) return undefined
  switch (localName(fill)) {
    case 'solidFill':
      return readColor(fill, source)
    case 'gradFill':
      return readGradient(fill, source)
    case 'pattFill':
      return readPattern(fill, source)
    default:
      return undefined
  }
}

/** The plain colour of a fill, or the one that comes nearest; undefined for none and for a picture. */
export function paintOf(fill: Fill): PaintColor | undefined {
  return isPicture(fill) ? undefined : fill
}
