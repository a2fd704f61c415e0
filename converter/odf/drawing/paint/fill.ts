import { pxFromPt } from '#common/css-units.ts'
import type { Size } from '#common/size.ts'
import { noFill } from '../../../drawing/color/no-paint.ts'
import { toShare } from '../../../drawing/color/paint-color.ts'
import { solidFill } from '../../../drawing/color/solid-fill.ts'
import { emuPerPx, unitsFromShare } from '../../../drawing/units.ts'
import { makeElement } from '../../../xml/make-element.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'
import { readColor, readPt, readShare } from '../../lengths.ts'
import type { OdfStyles } from '../../odf-styles.ts'
import type { Properties } from '../../properties.ts'
import type { DrawingParts } from '../drawing-parts.ts'
import { usualColors } from '../usual-drawing-look.ts'
import { makeGradient } from './gradient.ts'
import type { Opacity } from './gradient-stops.ts'
import { makeHatch } from './hatch.ts'

/** Unless they say otherwise, shapes have a fill and a line, and frames have neither. */
export type Painted = 'shape' | 'frame'

/** `size` is that of what is filled, in EMU. */
export function makeFill(
  properties: Properties,
  styles: OdfStyles,
  parts: DrawingParts,
  painted: Painted,
  size?: Size,
): XmlElement {
  const get = (name: string) => properties.get(name)
  const kind = get('draw:fill') ?? (painted === 'shape' ? 'solid' : undefined)
  const opacity = readOpacity(properties, styles)
  const plain = readColor(get('draw:fill-color'))
  // Some versions write a solid fill for frames that are wholly transparent.
  if (painted === 'frame' && readShare(get('style:background-transparency')) === 1) return noFill
  switch (kind) {
    case 'solid': {
      const color = plain ?? usualColors.fill
      const { start, element } = opacity
      return element ? makeGradient(element, { size, opacity, color }) : solidFill(color, start)
    }
    case 'gradient':
      return makeGradient(findGradient(styles, get('draw:fill-gradient-name')), { size, opacity })
    case 'hatch': {
      const ground = get('draw:fill-hatch-solid') === 'true' ? plain : undefined
      return makeHatch(styles.find('draw:hatch', get('draw:fill-hatch-name')), ground)
    }
    case 'bitmap':
      return makePictureFill(properties, styles, parts, opacity.start, size)
    case 'none':
      return noFill
    default: {
      // Frames of texts have the ground of paragraphs.
      const ground = readColor(get('frame:background-color'))
      const share = 1 - (readShare(get('style:background-transparency')) ?? 0)
      return ground && share > 0 ? solidFill(ground, share) : noFill
    }
  }
}

function readOpacity(properties: Properties, styles: OdfStyles): Opacity {
  const element = styles.find('draw:opacity', properties.get('draw:opacity-name'))
  const share = (text: string | undefined) => toShare(readShare(text) ?? 1)
  const whole = share(properties.get('draw:opacity'))
  if (!element) return { start: whole, end: whole }
  const { attributes, children } = element
  const [start, end] = [share(attributes['draw:start']), share(attributes['draw:end'])]
  return { start, end, ...((start !== end || children.length > 0) && { element }) }
}

const gradients = ['draw:gradient', 'svg:linearGradient', 'svg:radialGradient']

const findGradient = (styles: OdfStyles, name: string | undefined) =>
  gradients.map(kind => styles.find(kind, name)).find(Boolean)

function makePictureFill(
  properties: Properties,
  styles: OdfStyles,
  parts: DrawingParts,
  opacity: number,
  whole: Size | undefined,
): XmlElement {
  const image = styles.find('draw:fill-image', properties.get('draw:fill-image-name'))
  // Older styles name the file themselves, without a `draw:fill-image`.
  const path = image?.attributes['xlink:href'] ?? properties.get('xlink:href')
  const id = path && parts.addPicture(path)
  if (!id) return noFill
  const fade = makeElement('a:alphaModFix', { amt: unitsFromShare(opacity) })
  const picture = makeElement('a:blip', { 'r:embed': id }, opacity < 1 ? [fade] : [])
  const repeat = properties.get('style:repeat')
  const natural = parts.sizeOfPicture(path)
  if (repeat === 'stretch' || !natural) {
    // The picture stays upright when its shape is turned.
    return makeElement('a:blipFill', { rotWithShape: 0 }, [picture, makeElement('a:stretch')])
  }
  const isAlone = repeat === 'no-repeat'
  return makeElement('a:blipFill', {}, [picture, placePicture(properties, natural, whole, isAlone)])
}

/** Where a picture stands that isn't stretched: once, or over and over. `natural` is its own size in px. */
function placePicture(
  properties: Properties,
  natural: Size,
  whole: Size | undefined,
  isAlone: boolean,
): XmlElement {
  const scaleOf = (side: 'width' | 'height') => {
    const text = properties.get(`draw:fill-image-${side}`)
    return pxFromPt(readPt(text) ?? 0) / natural[side] || readShare(text) || 1
  }
  const scale = { width: scaleOf('width'), height: scaleOf('height') }
  const [across, down] = placeOf(properties.get('draw:fill-image-ref-point'))
  /** EMU: `share` of the room that the picture leaves free in the shape */
  const room = (side: 'width' | 'height', share: number) =>
    whole ? (whole[side] - natural[side] * scale[side] * emuPerPx) * share : 0
  const [left, top] = [room('width', across), room('height', down)]
  if (isAlone && whole?.width && whole.height) {
    const units = (length: number, side: 'width' | 'height') => unitsFromShare(length / whole[side])
    const rest = {
      l: units(left, 'width'),
      t: units(top, 'height'),
      r: units(room('width', 1 - across), 'width'),
      b: units(room('height', 1 - down), 'height'),
    }
    return makeElement('a:stretch', {}, [makeElement('a:fillRect', rest)])
  }
  return makeElement('a:tile', {
    sx: unitsFromShare(scale.width),
    sy: unitsFromShare(scale.height),
    tx: Math.round(left),
    ty: Math.round(top),
  })
}

/** Shares of the room beside a picture that lie to its left and above it; "top-left" has none there. */
function placeOf(point = 'center'): readonly [across: number, down: number] {
  const share = (start: string, end: string) =>
    point.includes(start) ? 0 : point.includes(end) ? 1 : 0.5
  return [share('left', 'right'), share('top', 'bottom')]
}
