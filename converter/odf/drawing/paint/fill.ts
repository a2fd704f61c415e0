import { makeElement } from '../../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../../xml/xml-element.ts'
import { readColor, readPt, readShare } from '../../lengths.ts'
import type { OdfStyles, Properties } from '../../odf-styles.ts'
import type { DrawingParts } from '../drawing-parts.ts'
import type { Place } from '../place.ts'

export const noFill = makeElement('a:noFill')

/** What areas are filled with that say nothing of it. */
const usualColor = '729fcf'

/** `isShape`: shapes are filled unless they say otherwise, frames are not. */
export function makeFill(
  properties: Properties,
  styles: OdfStyles,
  parts: DrawingParts,
  isShape: boolean,
): XmlElement {
  const get = (name: string) => properties.get(name)
  const kind = get('draw:fill') ?? (isShape ? 'solid' : undefined)
  const opacity = readOpacity(properties, styles)
  const plain = readColor(get('draw:fill-color'))
  switch (kind) {
    case 'solid': {
      const color = plain ?? usualColor
      const { start, end, element } = opacity
      if (start === end) return solidFill(color, start)
      return makeGradient(element, { ...opacity, colors: [color, color] })
    }
    case 'gradient':
      return makeGradient(styles.find('draw:gradient', get('draw:fill-gradient-name')), opacity)
    case 'hatch': {
      const ground = get('draw:fill-hatch-solid') === 'true' ? plain : undefined
      return makeHatch(styles.find('draw:hatch', get('draw:fill-hatch-name')), ground)
    }
    case 'bitmap':
      return makePictureFill(properties, styles, parts, opacity.start)
    case 'none':
      return noFill
    default: {
      // Frames of texts have the ground of paragraphs.
      const ground = readColor(get('frame:background-color'))
      return ground ? solidFill(ground) : noFill
    }
  }
}

export function solidFill(color: string, opacity = 1): XmlElement {
  return makeElement('a:solidFill', {}, [makeColor(color, opacity)])
}

export function makeColor(color: string, opacity = 1): XmlElement {
  const alpha = makeElement('a:alpha', { val: Math.round(opacity * 100_000) })
  return makeElement('a:srgbClr', { val: color }, opacity < 1 ? [alpha] : [])
}

interface Opacity {
  readonly start: number
  readonly end: number
  /** how it changes over the shape, in the words of a gradient */
  readonly element?: XmlElement
}

function readOpacity(properties: Properties, styles: OdfStyles): Opacity {
  const element = styles.find('draw:opacity', properties.get('draw:opacity-name'))
  const share = (text: string | undefined) => clamp(readShare(text) ?? 1)
  const whole = share(properties.get('draw:opacity'))
  if (!element) return { start: whole, end: whole }
  const { attributes } = element
  return { start: share(attributes['draw:start']), end: share(attributes['draw:end']), element }
}

const clamp = (share: number) => Math.min(1, Math.max(0, share))

function makeGradient(
  gradient: XmlElement | undefined,
  { colors, ...opacity }: Opacity & { readonly colors?: readonly [start: string, end: string] },
): XmlElement {
  const { attributes = {} } = gradient ?? {}
  const colorAt = (end: 'start' | 'end') =>
    shaded(attributes[`draw:${end}-color`], attributes[`draw:${end}-intensity`])
  const [start, end] = colors ?? [colorAt('start'), colorAt('end')]
  const border = clamp(readShare(attributes['draw:border']) ?? 0)
  const stop = (at: number, side: 'start' | 'end') => {
    const color = makeColor(side === 'start' ? start : end, opacity[side])
    return makeElement('a:gs', { pos: Math.round(at * 100_000) }, [color])
  }
  const list = (stops: readonly XmlElement[]) => makeElement('a:gsLst', {}, stops)
  // Down from the top, turned counter-clockwise.
  const angle = (((90 - readAngle(attributes['draw:angle'])) % 360) + 360) % 360
  const line = makeElement('a:lin', { ang: Math.round(angle * 60_000), scaled: 0 })
  switch (attributes['draw:style']) {
    case 'radial':
    case 'ellipsoid':
    case 'square':
    case 'rectangular': {
      const isRound = /radial|ellipsoid/.test(attributes['draw:style'])
      const [x, y] = ['draw:cx', 'draw:cy'].map(name => readShare(attributes[name]) ?? 0.5)
      const share = (value: number) => Math.round(clamp(value) * 100_000)
      const center = { l: share(x!), t: share(y!), r: share(1 - x!), b: share(1 - y!) }
      return makeElement('a:gradFill', {}, [
        list([stop(0, 'end'), stop(1 - border, 'start'), stop(1, 'start')]),
        makeElement('a:path', { path: isRound ? 'circle' : 'rect' }, [
          makeElement('a:fillToRect', center),
        ]),
      ])
    }
    case 'axial':
      return makeElement('a:gradFill', {}, [
        list([
          stop(0, 'end'),
          stop(border / 2, 'end'),
          stop(0.5, 'start'),
          stop(1 - border / 2, 'end'),
          stop(1, 'end'),
        ]),
        line,
      ])
    default:
      return makeElement('a:gradFill', {}, [
        list([stop(0, 'start'), stop(border, 'start'), stop(1, 'end')]),
        line,
      ])
  }
}

/** Colours run across the page in the same direction, however a shape is turned or mirrored. */
export function keepDirection(fill: XmlElement, { turn, flipH, flipV }: Place): XmlElement {
  const line = childElement(fill, 'a:lin')
  if (!line || !(turn || flipH || flipV)) return fill
  let angle = Number(line.attributes.ang) / 60_000 - (turn * 180) / Math.PI
  if (flipH) angle = 180 - angle
  if (flipV) angle = -angle
  const ang = Math.round((((angle % 360) + 360) % 360) * 60_000)
  const own = makeElement('a:lin', { ...line.attributes, ang })
  return { ...fill, children: fill.children.map(child => (child === line ? own : child)) }
}

/** A colour at a part of its light. */
function shaded(text: string | undefined, intensity: string | undefined): string {
  const color = readColor(text) ?? '000000'
  const share = clamp(readShare(intensity) ?? 1)
  if (share === 1) return color
  return color.replace(/../g, part =>
    Math.round(Number.parseInt(part, 16) * share)
      .toString(16)
      .padStart(2, '0'),
  )
}

/** Degrees of "45deg", or of the plain tenths of degrees of older files. */
function readAngle(text = '0'): number {
  const value = Number.parseFloat(text) || 0
  if (text.endsWith('deg')) return value
  if (text.endsWith('grad')) return value * 0.9
  return text.endsWith('rad') ? (value * 180) / Math.PI : value / 10
}

function makeHatch(hatch: XmlElement | undefined, ground: string | undefined): XmlElement {
  const { attributes = {} } = hatch ?? {}
  const turn = Math.round((((readAngle(attributes['draw:rotation']) % 180) + 180) % 180) / 45) % 4
  const isCrossed = /double|triple/.test(attributes['draw:style'] ?? '')
  const name = isCrossed
    ? ['smGrid', 'openDmnd'][turn % 2]
    : ['ltHorz', 'ltUpDiag', 'ltVert', 'ltDnDiag'][turn]
  return makeElement('a:pattFill', { prst: name }, [
    makeElement('a:fgClr', {}, [makeColor(readColor(attributes['draw:color']) ?? '000000')]),
    makeElement('a:bgClr', {}, [makeColor(ground ?? 'ffffff', ground ? 1 : 0)]),
  ])
}

function makePictureFill(
  properties: Properties,
  styles: OdfStyles,
  parts: DrawingParts,
  opacity: number,
): XmlElement {
  const image = styles.find('draw:fill-image', properties.get('draw:fill-image-name'))
  const path = image?.attributes['xlink:href']
  const id = path && parts.addPicture(path)
  if (!id) return noFill
  const fade = makeElement('a:alphaModFix', { amt: Math.round(opacity * 100_000) })
  const picture = makeElement('a:blip', { 'r:embed': id }, opacity < 1 ? [fade] : [])
  if (properties.get('style:repeat') === 'stretch') {
    return makeElement('a:blipFill', {}, [picture, makeElement('a:stretch')])
  }
  const size = parts.sizeOfPicture(path)
  const scale = (name: string, natural: number | undefined) => {
    const text = properties.get(name)
    const px = (readPt(text) ?? 0) / 0.75
    return Math.round(((px && natural ? px / natural : readShare(text)) || 1) * 100_000)
  }
  const tile = makeElement('a:tile', {
    sx: scale('draw:fill-image-width', size?.width),
    sy: scale('draw:fill-image-height', size?.height),
  })
  return makeElement('a:blipFill', {}, [picture, tile])
}
