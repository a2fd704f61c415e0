import { svgCosts } from '../painting/costs.ts'
import { dataUrl, readDataUrl } from '../pictures/data-address.ts'
import { pointCount } from '../pictures/picture-budget.ts'
import { pictureSize } from '../pictures/picture-size.ts'
import { decodeSvg } from './decode-svg.ts'
import { paintingCost } from './painting-cost.ts'
import { parseSvg } from './parse-svg.ts'
import { type InnerPicture, resolveSvg } from './resolve-svg.ts'
import { withoutDashes } from './without-dashes.ts'
import { writeSvg } from './write-svg.ts'

export interface RedrawnSvg {
  readonly text: string
  /** in points of pictures that are unpacked in the same time */
  readonly pointCount: number
}

interface CountedSvg {
  readonly text: string
  /** ms */
  readonly cost: number
}

/** Is told what isn't shown as it should be. */
type Report = (text: string) => void

interface NamedDrawing {
  readonly name: string
  readonly report: Report
}

/** Drawings may hold others as pictures. Those that are deeper in each other are left out. */
const deepestPicture = 3

/**
 * A drawing of a file, written anew from what is understood of it: it stands still, loads nothing, and takes the
 * browser no longer than was counted. Undefined when there is none, or it takes too long: then the console names it.
 */
export function redrawSvg(
  source: Uint8Array,
  name = 'A drawing',
  report: Report = text => console.warn(text),
): RedrawnSvg | undefined {
  try {
    const drawing = redraw(source, { name, report }, 0)
    return drawing && { text: drawing.text, pointCount: drawing.cost / svgCosts.point }
  } catch (error) {
    report(`${name} can't be shown. ${error}`)
    return undefined
  }
}

function redraw(source: Uint8Array, drawing: NamedDrawing, depth: number): CountedSvg | undefined {
  const parsed = parseSvg(decodeSvg(source))
  if (!parsed) return undefined
  const root = resolveSvg(parsed, address => innerPicture(address, drawing, depth + 1))
  const cost = paintingCost(root)
  if (cost !== undefined) return { text: writeSvg(root), cost }
  const plain = withoutDashes(root)
  const plainCost = paintingCost(plain)
  const what = plainCost === undefined ? 'is left out' : 'is shown without its dashes'
  drawing.report(`${drawing.name} ${what}: it would take too long to draw.`)
  return plainCost === undefined ? undefined : { text: writeSvg(plain), cost: plainCost }
}

function innerPicture(
  address: string,
  owner: NamedDrawing,
  depth: number,
): InnerPicture | undefined {
  const data = readDataUrl(address)
  if (!data) return undefined
  const size = pictureSize(data.bytes)
  if (size) {
    // Browsers go by the content of these, but not where they are called a drawing.
    const type = /^image\/[a-z]+$/.test(data.type) ? data.type : 'image/png'
    return { address: dataUrl(data.bytes, type), cost: pointCount(size) * svgCosts.point }
  }
  if (!data.type.startsWith('image/svg') || depth > deepestPicture) return undefined
  const drawing = redraw(data.bytes, owner, depth)
  if (!drawing) return undefined
  const bytes = new TextEncoder().encode(drawing.text)
  return { address: dataUrl(bytes, 'image/svg+xml'), cost: drawing.cost }
}
