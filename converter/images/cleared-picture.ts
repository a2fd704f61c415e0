import { dataUrl } from '#common/pictures/data-address.ts'
import { type BrowserImage, fromBlob, toBlob } from './browser-image.ts'

/** The name of a picture in which one colour, "#rrggbb", is seen through. */
export function clearedName(name: string, color: string): string {
  return `${name}-without-${color.slice(1)}`
}

/** The picture and the colour, again as "#rrggbb", of such a name. */
export function readClearedName(name: string): readonly [name: string, color?: string] {
  const parts = /^(.+)-without-([\da-f]{6})$/i.exec(name)
  return parts ? [parts[1]!, `#${parts[2]}`] : [name]
}

/** Pixels; larger pictures stay as they are. */
const mostPixels = 16_000_000
/** How far each part of a colour, of 255, may be off */
const usualTolerance = 2
/** Photographs don't keep their colours quite: around what is drawn on it, a ground is so far off. */
const photoTolerance = 12

/**
 * Takes the colour, "#rrggbb", out of the picture's own points. Taken out where it is drawn, it would stay around
 * everything: there it has mixed with the colours beside it.
 */
export async function withoutColor(image: BrowserImage, color: string): Promise<BrowserImage> {
  const partAt = (at: number) => Number.parseInt(color.slice(at, at + 2), 16)
  const [red, green, blue] = [partAt(1), partAt(3), partAt(5)]
  if (image.type === 'image/svg+xml') return filteredDrawing(image, [red, green, blue])
  const bitmap = await createImageBitmap(toBlob(image))
  const { width, height } = bitmap
  if (width * height > mostPixels) {
    bitmap.close()
    return image
  }
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')!
  context.drawImage(bitmap, 0, 0)
  bitmap.close()
  const points = context.getImageData(0, 0, width, height)
  const { data } = points
  const tolerance = image.type === 'image/jpeg' ? photoTolerance : usualTolerance
  for (let at = 0; at < data.length; at += 4) {
    const isIt =
      Math.abs(data[at]! - red) <= tolerance &&
      Math.abs(data[at + 1]! - green) <= tolerance &&
      Math.abs(data[at + 2]! - blue) <= tolerance
    if (isIt) data[at + 3] = 0
  }
  context.putImageData(points, 0, 0)
  return fromBlob(await canvas.convertToBlob())
}

/** Each part of a colour is looked at in steps of 5 from 0 to 255. */
const notchCount = 52

/** Only the browser knows the points of a drawing, so they lose their colour where it is drawn. */
function filteredDrawing({ bytes, type }: BrowserImage, parts: readonly number[]): BrowserImage {
  // 1 everywhere but at this part of the colour
  const notchAt = (part: number) =>
    Array.from({ length: notchCount }, (_, at) =>
      at === Math.round((part / 255) * (notchCount - 1)) ? 0 : 1,
    ).join(' ')
  const notches = ['R', 'G', 'B'].map(
    (name, at) => `<feFunc${name} type="table" tableValues="${notchAt(parts[at]!)}"/>`,
  )
  const filter =
    '<filter id="f" x="0" y="0" width="1" height="1" color-interpolation-filters="sRGB">' +
    `<feComponentTransfer>${notches.join('')}</feComponentTransfer>` +
    // Red, green and blue are 0 where they are those of the colour: only there their sum is.
    '<feColorMatrix values="0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 1 1 1 0 0" result="m"/>' +
    '<feComposite in="SourceGraphic" in2="m" operator="in"/></filter>'
  const svg = `<svg xmlns="http://www.w3.org/2000/svg">${filter}<image width="100%" height="100%" preserveAspectRatio="none" filter="url(#f)" href="${dataUrl(bytes, type)}"/></svg>`
  return { bytes: new TextEncoder().encode(svg), type }
}
