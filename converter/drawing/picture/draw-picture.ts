import type { Size } from '#common/size.ts'
import { clearedName } from '../../images/cleared-picture.ts'
import { writeCutPicture } from '../../images/cut-mark.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import { round } from '../../round.ts'
import type { Crop, PictureSource, Spread, Turn } from '../figure.ts'
import { shareUnit } from '../units.ts'
import { drawRecoloring } from './draw-recoloring.ts'
import { drawTiles } from './draw-tiles.ts'
import { wholePlace } from './whole-place.ts'

/**
 * The name of a picture that fills its shape when it is stretched over it: its own, or that of a drawing
 * which shows it cropped, repeated, faded or in other colours.
 */
export function fillingPicture(picture: PictureSource, size: Size, images: DrawnImages): string {
  if (isShownAsItIs(picture)) return nameWithoutColors(picture)
  const { width, height } = wholeSize(size)
  return images.nameOfDrawing(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" ${frameOf(size)}>${drawChanged(picture, size, '')}</svg>`,
  )
}

/**
 * Like `fillingPicture`, as part of a drawing, in which only this picture has the id. Browsers take several times as long for a
 * drawing inside the drawing.
 */
export function drawPicture(picture: PictureSource, size: Size, id: string): string {
  if (isShownAsItIs(picture)) {
    return writeCutPicture(nameWithoutColors(picture), { left: 0, top: 0, ...size })
  }
  const place = `width="${round(size.width)}" height="${round(size.height)}"`
  return `<svg ${place} ${frameOf(size)}>${drawChanged(picture, size, id)}</svg>`
}

function isShownAsItIs(picture: PictureSource): boolean {
  const { crop, tiles, turnedBack, spread, opacity, recolorings = [] } = picture
  const isRecolored = recolorings.some(one => one.kind !== 'clear')
  return !crop && !tiles && !turnedBack && !spread && !isRecolored && opacity === undefined
}

const wholeSize = ({ width, height }: Size): Size => ({
  width: Math.max(1, round(width)),
  height: Math.max(1, round(height)),
})

function frameOf(size: Size): string {
  const { width, height } = wholeSize(size)
  return `viewBox="0 0 ${width} ${height}" preserveAspectRatio="none"`
}

function drawChanged(picture: PictureSource, shown: Size, id: string): string {
  const { tiles, opacity, recolorings = [] } = picture
  const size = wholeSize(shown)
  const filters = recolorings.map(drawRecoloring).join('')
  const filter = filters && `<filter id="f${id}" ${filterArea}>${filters}</filter>`
  const look = `${filters ? ` filter="url(#f${id})"` : ''}${opacity === undefined ? '' : ` opacity="${round(opacity)}"`}`
  const [definitions, content] = tiles
    ? drawTiles(nameWithoutColors(picture), tiles, size, `p${id}`)
    : ['', drawPlaced(picture, size)]
  return `<defs>${filter}${definitions}</defs><g${look}>${content}</g>`
}

/** A picture that isn't repeated */
function drawPlaced(picture: PictureSource, size: Size): string {
  const { crop, turnedBack: turn, spread } = picture
  const name = nameWithoutColors(picture)
  if (spread) return drawSpread(name, spread, crop, size)
  if (turn) return drawUpright(name, turn, size)
  if (crop) return drawCropped(name, crop, size)
  return writeCutPicture(name, { left: 0, top: 0, ...size })
}

function nameWithoutColors({ name, recolorings = [] }: PictureSource): string {
  return recolorings.reduce(
    (picture, one) => (one.kind === 'clear' ? clearedName(picture, one.color.color) : picture),
    name,
  )
}

const filterArea = 'x="0" y="0" width="1" height="1" color-interpolation-filters="sRGB"'

function drawCropped(name: string, crop: Crop, size: Size): string {
  const whole = wholePlace(crop)
  const place = {
    left: whole.left * size.width,
    top: whole.top * size.height,
    width: whole.width * size.width,
    height: whole.height * size.height,
  }
  // A negative crop leaves room beside the picture: there, nothing of it is cut away.
  const { l, t, r, b } = crop
  const [left, top, right, bottom] = [l, t, r, b].map(side => Math.max(0, side) / shareUnit)
  return writeCutPicture(name, place, { left: left!, top: top!, right: right!, bottom: bottom! })
}

/** The transform that makes things upright again in a shape that is turned and mirrored about its middle. */
export const uprightTransform = ({ deg, flipH, flipV }: Turn): string =>
  `scale(${flipH ? -1 : 1} ${flipV ? -1 : 1}) rotate(${-deg})`

/** What a shape shows of a picture that is spread over its group. */
function drawSpread(
  name: string,
  { left, top, turn, ...shares }: Spread,
  crop: Crop | undefined,
  { width, height }: Size,
): string {
  const whole = { width: shares.width * width, height: shares.height * height }
  const picture = crop
    ? drawCropped(name, crop, whole)
    : writeCutPicture(name, { left: 0, top: 0, ...whole })
  const place = `translate(${round(left * width)} ${round(top * height)})`
  return `<g transform="translate(${width / 2} ${height / 2}) ${uprightTransform(turn)} ${place}">${picture}</g>`
}

function drawUpright(name: string, turn: Turn, { width, height }: Size): string {
  const angle = (turn.deg * Math.PI) / 180
  const [across, along] = [Math.abs(Math.cos(angle)), Math.abs(Math.sin(angle))]
  const around = { width: width * across + height * along, height: width * along + height * across }
  const place = { left: -around.width / 2, top: -around.height / 2, ...around }
  const back = `translate(${width / 2} ${height / 2}) ${uprightTransform(turn)}`
  return `<g transform="${back}">${writeCutPicture(name, place)}</g>`
}
