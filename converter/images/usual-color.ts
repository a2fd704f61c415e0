import { hexDigits } from '#common/hex-digits.ts'
import type { BrowserImage } from './browser-image.ts'
import { unpackPicture } from './fit-picture.ts'

/** px that the picture is looked at in: each stands for the colours around it. */
const side = 32
/** Colours that differ by less than this of 255 are one. */
const step = 32

/** "#rrggbb", which most of the picture has. Undefined for one that can't be unpacked here, such as a drawing. */
export function usualColor(image: BrowserImage): Promise<string | undefined> {
  return unpackPicture(image, async bitmap => {
    const context = new OffscreenCanvas(side, side).getContext('2d')
    if (!context) return undefined
    // What shows through is white like paper.
    context.fillStyle = '#ffffff'
    context.fillRect(0, 0, side, side)
    context.drawImage(bitmap, 0, 0, side, side)
    return mostFrequent(context.getImageData(0, 0, side, side).data)
  })
}

function mostFrequent(points: Uint8ClampedArray): string {
  const alike = new Map<string, { count: number; readonly sum: [number, number, number] }>()
  let most = { count: 0, sum: [255, 255, 255] as [number, number, number] }
  for (let at = 0; at < points.length; at += 4) {
    const parts = points.subarray(at, at + 3)
    const key = parts.map(part => Math.round(part / step)).join()
    const group = alike.get(key) ?? { count: 0, sum: [0, 0, 0] }
    alike.set(key, group)
    group.count++
    for (const [index, part] of parts.entries()) group.sum[index]! += part
    if (group.count > most.count) most = group
  }
  const bytes = most.sum.map(sum => Math.round(sum / Math.max(1, most.count)))
  return `#${hexDigits(bytes)}`
}
