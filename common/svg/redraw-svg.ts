import { dataUrl, readDataUrl } from '../data-address.ts'
import { pointCount } from '../picture-budget.ts'
import { pictureSize } from '../picture-size.ts'
import { decodeSvg } from './decode-svg.ts'
import { paintingWeight } from './painting-weight.ts'
import { parseSvg } from './parse-svg.ts'
import { type InnerPicture, resolveSvg } from './resolve-svg.ts'
import { writeSvg } from './write-svg.ts'

export interface RedrawnSvg {
  readonly text: string
  /** in points of pictures that are unpacked in the same time */
  readonly pointCount: number
}

interface WeighedSvg {
  readonly text: string
  /** in small shapes */
  readonly weight: number
}

/** They are unpacked in the time of one small shape. */
const pointsOfShape = 2000
const deepestPicture = 3

/**
 * A drawing of a file, written anew from what is understood of it: it stands still, loads nothing, and takes the
 * browser no longer than was counted. Undefined when there is none, or it takes too long.
 */
export function redrawSvg(source: Uint8Array): RedrawnSvg | undefined {
  try {
    const drawing = redraw(source, 0)
    return drawing && { text: drawing.text, pointCount: drawing.weight * pointsOfShape }
  } catch (error) {
    console.warn("A drawing can't be shown.", error)
    return undefined
  }
}

function redraw(source: Uint8Array, depth: number): WeighedSvg | undefined {
  const parsed = parseSvg(decodeSvg(source))
  if (!parsed) return undefined
  const root = resolveSvg(parsed, address => innerPicture(address, depth + 1))
  const weight = paintingWeight(root)
  return weight === undefined ? undefined : { text: writeSvg(root), weight }
}

function innerPicture(address: string, depth: number): InnerPicture | undefined {
  const data = readDataUrl(address)
  if (!data) return undefined
  const size = pictureSize(data.bytes)
  if (size) {
    // Browsers go by the content of these, but not where they are called a drawing.
    const type = /^image\/[a-z]+$/.test(data.type) ? data.type : 'image/png'
    return { address: dataUrl(data.bytes, type), weight: pointCount(size) / pointsOfShape }
  }
  if (!data.type.startsWith('image/svg') || depth > deepestPicture) return undefined
  const drawing = redraw(data.bytes, depth)
  if (!drawing) return undefined
  const bytes = new TextEncoder().encode(drawing.text)
  return { address: dataUrl(bytes, 'image/svg+xml'), weight: drawing.weight }
}
