import { mostInWorker } from '#common/painting/costs.ts'
import { decodeSvg } from '#common/svg/decode-svg.ts'
import { styleOf } from '#common/svg/element-styles.ts'
import { paintingCost } from '#common/svg/painting-cost.ts'
import { parseSvg } from '#common/svg/parse-svg.ts'
import { resolveSvg } from '#common/svg/resolve-svg.ts'
import { childElements, type SvgElement } from '#common/svg/svg-element.ts'
import { type BrowserImage, fromBlob } from './browser-image.ts'

/** px of the longer side: as wide as a slide on a large screen */
const longestSide = 2000

/**
 * A picture of a drawing in which a page would stand still, painted here once. Undefined for one that holds anything but shapes
 * of plain colours, or where this system can't paint. Lines lack their arrowheads: better than no picture at all.
 */
export async function paintShapes(svg: Uint8Array): Promise<BrowserImage | undefined> {
  const parsed = 'OffscreenCanvas' in globalThis ? parseSvg(decodeSvg(svg)) : undefined
  const root = parsed && resolveSvg(parsed, () => undefined)
  if (!root || paintingCost(root, mostInWorker) === undefined) return undefined
  const [left = 0, top = 0, width = 0, height = 0] = numbersIn(root.attributes.get('viewBox'))
  const shownWidth = Number(root.attributes.get('width'))
  const shownHeight = Number(root.attributes.get('height'))
  const scale = longestSide / Math.max(shownWidth, shownHeight)
  const hasSize = width > 0 && height > 0 && scale > 0 && Number.isFinite(scale)
  if (!hasSize) return undefined
  const canvas = new OffscreenCanvas(
    Math.ceil(shownWidth * scale) || 1,
    Math.ceil(shownHeight * scale) || 1,
  )
  const context = canvas.getContext('2d')
  if (!context) return undefined
  context.scale(canvas.width / width, canvas.height / height)
  context.translate(-left, -top)
  if (!new ShapePainter(context, root).paint(root)) return undefined
  return fromBlob(await canvas.convertToBlob())
}

const numbersIn = (text = ''): number[] => text.split(/[\s,]+/).map(Number)

class ShapePainter {
  readonly #context: OffscreenCanvasRenderingContext2D
  readonly #clips = new Map<string, SvgElement>()

  constructor(context: OffscreenCanvasRenderingContext2D, root: SvgElement) {
    this.#context = context
    const definitions = childElements(root).filter(({ name }) => name === 'defs')
    for (const clip of definitions.flatMap(childElements)) {
      const id = clip.attributes.get('id')
      if (clip.name === 'clipPath' && id) this.#clips.set(`url(#${id})`, clip)
    }
  }

  /** Whether it could paint all that stands in the element. */
  paint(parent: SvgElement): boolean {
    return childElements(parent).every(element => {
      if (element.name === 'defs') return true
      if (element.name === 'path') return this.#paintWithin(element, () => this.#paintPath(element))
      return element.name === 'g' && this.#paintGroup(element)
    })
  }

  #paintGroup(group: SvgElement): boolean {
    const names = [...group.attributes.keys(), ...group.style.keys()]
    if (names.some(name => name !== 'clip-path')) return false
    return this.#paintWithin(group, () => this.paint(group))
  }

  /** Paints an element within its clip. */
  #paintWithin(element: SvgElement, paint: () => boolean): boolean {
    const context = this.#context
    context.save()
    const isPainted = this.#clip(styleOf(element, 'clip-path')) && paint()
    context.restore()
    return isPainted
  }

  #clip(reference: string | undefined): boolean {
    if (reference === undefined) return true
    const clip = this.#clips.get(reference)
    // Clips of clips aren't drawn here.
    const [path, ...more] = clip && !styleOf(clip, 'clip-path') ? childElements(clip) : []
    if (!path || more.length > 0) return false
    this.#context.clip(new Path2D(path.attributes.get('d')), ruleOf(path, 'clip-rule'))
    return true
  }

  #paintPath(element: SvgElement): boolean {
    const [fill = '#000000', stroke = 'none'] = ['fill', 'stroke'].map(name =>
      styleOf(element, name),
    )
    const isPlain = !(fill + stroke).includes('url(')
    if (!isPlain || unpainted.some(name => styleOf(element, name) !== undefined)) return false
    const context = this.#context
    const path = new Path2D(element.attributes.get('d'))
    if (fill !== 'none') {
      context.fillStyle = fill
      context.globalAlpha = opacityOf(element, 'fill-opacity')
      context.fill(path, ruleOf(element, 'fill-rule'))
    }
    if (stroke === 'none') return true
    const isHairline = styleOf(element, 'vector-effect') === 'non-scaling-stroke'
    context.strokeStyle = stroke
    context.globalAlpha = opacityOf(element, 'stroke-opacity')
    context.lineWidth = isHairline
      ? 1 / Math.abs(context.getTransform().a)
      : Number(styleOf(element, 'stroke-width') ?? 1)
    context.lineCap = (styleOf(element, 'stroke-linecap') ?? 'butt') as CanvasLineCap
    context.lineJoin = (styleOf(element, 'stroke-linejoin') ?? 'miter') as CanvasLineJoin
    context.stroke(path)
    return true
  }
}

/** What paths may have that isn't painted here. */
const unpainted = ['stroke-dasharray', 'transform', 'opacity', 'mask', 'filter', 'mix-blend-mode']

const opacityOf = (path: SvgElement, name: string): number => Number(styleOf(path, name) ?? 1)

const ruleOf = (path: SvgElement, name: string): CanvasFillRule =>
  styleOf(path, name) === 'evenodd' ? 'evenodd' : 'nonzero'
