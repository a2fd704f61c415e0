import { combined, scaleOf } from '../matrix.ts'
import { Allowance } from '../painting/allowance.ts'
import { svgCosts as costs, mostOfDrawing } from '../painting/costs.ts'
import { type Box, boxAround, readMatrix, shareOf, unitBox } from './box.ts'
import { idsIn, isLayer, styleOf } from './element-styles.ts'
import { filterCallsCost, filterCost, regionOf } from './filter-cost.ts'
import { lengthOf } from './lengths.ts'
import { type Outline, outlineOf } from './outline.ts'
import { dashesCost, outlineCost } from './outline-cost.ts'
import { maximalDepth } from './parse-svg.ts'
import { placeOf, type Surroundings, unknownMatrix, within, withinRoot } from './surroundings.ts'
import { childElements, type SvgElement } from './svg-element.ts'
import { viewWithin } from './view-box.ts'

/** ms. Undefined when it takes more than `most`: with that a page stands still. */
export function paintingCost(root: SvgElement, most = mostOfDrawing): number | undefined {
  const painter = new Painter(most)
  try {
    painter.read(root)
    painter.drawStored(root, withinRoot(root))
    return painter.cost
  } catch (error) {
    if (error instanceof TooMuch) return undefined
    throw error
  }
}

class TooMuch extends Error {}

/** of markers that don't say theirs */
const usualMarkerSize = '3'

/**
 * Goes through a drawing as browsers do, with every part as often as it is used, and adds up what that costs them. Gives up
 * at too high a cost, and at elements that are too deep in each other: browsers follow these by recursion.
 */
class Painter {
  readonly #allowance: Allowance
  #depth = 0
  readonly #elements = new Map<string, SvgElement>()
  /** Kept, as letters that are stored as shapes are drawn thousands of times. */
  readonly #outlines = new Map<SvgElement, Outline | undefined>()
  /** those being drawn: browsers draw nothing of one that uses itself */
  readonly #open = new Set<SvgElement>()

  constructor(most: number) {
    this.#allowance = new Allowance(most)
  }

  get cost(): number {
    return this.#allowance.spent
  }

  /** Finds the elements that others may refer to, and counts what it takes to read all outlines. */
  read(element: SvgElement): void {
    const { attributes } = element
    const id = attributes.get('id')
    if (id !== undefined) this.#elements.set(id, element)
    const outline = attributes.get('d') ?? attributes.get('points')
    if (outline !== undefined) this.#add(outline.length * costs.pathLetter)
    for (const child of childElements(element)) this.read(child)
  }

  /** The content of an element that shows nothing where it stands. */
  drawStored(element: SvgElement, outer: Surroundings): Box | undefined {
    const place = within(element, outer)
    return this.#enter(element, place, () => this.#drawChildren(element, place))
  }

  /** Gives where it has drawn. */
  #draw(element: SvgElement, outer: Surroundings): Box | undefined {
    if (styleOf(element, 'display') === 'none') return undefined
    const place = within(element, outer)
    return this.#enter(element, place, () => this.#drawContent(element, place))
  }

  #elementAt(address: string | undefined): SvgElement | undefined {
    return address === undefined ? undefined : this.#elements.get(address.replace(/^#/, ''))
  }

  #add(cost: number): void {
    if (!this.#allowance.spend(cost)) throw new TooMuch()
  }

  #enter(element: SvgElement, place: Surroundings, draw: () => Box | undefined): Box | undefined {
    if (this.#open.has(element)) return undefined
    this.#add(costs.shape)
    this.#depth += 1
    if (this.#depth > maximalDepth) throw new TooMuch()
    this.#open.add(element)
    const box = draw()
    this.#addEffects(element, place, box)
    this.#open.delete(element)
    this.#depth -= 1
    return box
  }

  #drawContent(element: SvgElement, place: Surroundings): Box | undefined {
    switch (element.name) {
      case 'svg': {
        const view = viewWithin(element, element.attributes, place)
        return this.#drawChildren(element, { ...place, ...view })
      }
      case 'g':
      case 'a':
      case 'switch':
        return this.#drawChildren(element, place)
      case 'use':
        return this.#drawUsed(element, place)
      case 'text':
        return this.#drawText(element, place)
      case 'image':
        this.#add(element.pictureCost)
        return this.#drawShape(element, place)
      case 'path':
      case 'rect':
      case 'circle':
      case 'ellipse':
      case 'line':
      case 'polyline':
      case 'polygon':
        return this.#drawShape(element, place)
      default:
        // Elements of other kinds are only drawn where something refers to them.
        return undefined
    }
  }

  #drawChildren(element: SvgElement, place: Surroundings): Box | undefined {
    let box: Box | undefined
    for (const child of element.children) {
      if (typeof child !== 'string') box = boxAround(box, this.#draw(child, place))
    }
    return box
  }

  #drawUsed(element: SvgElement, place: Surroundings): Box | undefined {
    const used = this.#elementAt(element.attributes.get('href'))
    if (!used) return undefined
    if (used.name === 'symbol' || used.name === 'svg') {
      // The size may stand at what is used, or where it is used.
      const size = new Map([...used.attributes, ...element.attributes])
      return this.drawStored(used, { ...place, ...viewWithin(used, size, place) })
    }
    const [x, y] = ['x', 'y'].map(key => lengthOf(element.attributes.get(key) ?? '0'))
    return this.#draw(used, { ...place, matrix: combined(place.matrix, [1, 0, 0, 1, x!, y!]) })
  }

  #drawText(element: SvgElement, place: Surroundings): Box {
    const count = this.#paintLetters(element, place)
    const [x, y] = ['x', 'y'].map(key => Number.parseFloat(element.attributes.get(key) ?? '0'))
    const reach = count * place.fontSize
    const box = { left: x! - reach, top: y! - place.fontSize, right: x! + reach, bottom: y! }
    return placeOf({ box, length: 0, pointCount: 0 }, place)
  }

  /** Gives how many there are. Each takes `letterCost`, but for those that are moved. */
  #paintLetters(
    element: SvgElement,
    place: Surroundings,
    letterCost: number = costs.letter,
  ): number {
    const { name, attributes, children } = element
    this.#add(placesCost(element))
    // Stretched letters keep their places to each other.
    const isSpaced =
      attributes.has('textLength') && attributes.get('lengthAdjust') !== 'spacingAndGlyphs'
    const isFitted = name === 'textPath' || isSpaced
    const ownCost = isFitted ? costs.movedLetter : letterCost
    let inner = 0
    let own = 0
    for (const child of children) {
      if (typeof child === 'string') own += child.length
      else {
        this.#add(costs.shape)
        inner += this.#paintLetters(child, within(child, place), ownCost)
      }
    }
    if (own === 0) return inner
    this.#add(own * ownCost)
    const area = own * (place.fontSize * scaleOf(place.matrix)) ** 2
    this.#paint(Number.isNaN(area) ? 1 : Math.min(1, area), place)
    return inner + own
  }

  #drawShape(element: SvgElement, place: Surroundings): Box {
    const outline = this.#outlineOf(element)
    if (!outline) return { left: 0, top: 0, right: 0, bottom: 0 }
    const box = placeOf(outline, place)
    this.#add(outlineCost(outline, box, place))
    this.#add(dashesCost(outline, element.attributes, place))
    for (const id of place.markers) this.#drawMarkers(id, outline.pointCount, place)
    this.#paint(shareOf(box), place)
    return box
  }

  #outlineOf(element: SvgElement): Outline | undefined {
    if (!this.#outlines.has(element)) this.#outlines.set(element, outlineOf(element))
    return this.#outlines.get(element)
  }

  #drawMarkers(id: string, count: number, place: Surroundings): void {
    const marker = this.#elementAt(id)
    if (!marker) return
    const { attributes } = marker
    const size = new Map([
      ['width', attributes.get('markerWidth') ?? usualMarkerSize],
      ['height', attributes.get('markerHeight') ?? usualMarkerSize],
    ])
    const unit = attributes.get('markerUnits') === 'userSpaceOnUse' ? 1 : place.strokeWidth
    const scaled = { ...place, matrix: combined(place.matrix, [unit, 0, 0, unit, 0, 0]) }
    const before = this.cost
    this.drawStored(marker, { ...scaled, ...viewWithin(marker, size, scaled), markers: [] })
    this.#add((this.cost - before) * (count - 1))
  }

  /** A share of the whole drawing, with the color, gradient or pattern that holds there. */
  #paint(share: number, place: Surroundings): void {
    this.#add(costs.color * share)
    for (const id of [place.fill, place.stroke]) {
      if (id === undefined) continue
      this.#add(costs.shade * share)
      const plain = { ...place, fill: undefined, stroke: undefined, markers: [] }
      // A gradient or pattern may take over from another one what it lacks.
      const seen = new Set<SvgElement>()
      for (let paint = this.#elementAt(id); paint && !seen.has(paint); ) {
        seen.add(paint)
        if (seen.size > maximalDepth) throw new TooMuch()
        if (paint.name === 'pattern') {
          // A pattern becomes a picture first.
          this.#add(costs.shade * share)
          const own = readMatrix(paint.attributes.get('patternTransform') ?? '') ?? unknownMatrix
          this.drawStored(paint, { ...plain, matrix: combined(place.matrix, own) })
        } else this.#add(paint.children.length * costs.gradientStop * share)
        paint = this.#elementAt(paint.attributes.get('href'))
      }
    }
  }

  /** Whether it cuts to a rectangle, as most programs do with each element. That takes no time. */
  #isFrame(clip: SvgElement): boolean {
    const [shape, ...others] = childElements(clip)
    if (!shape || others.length > 0 || idsIn(clip, 'clip-path').length > 0) return false
    if (shape.name === 'circle' || shape.name === 'ellipse') return false
    const corners = this.#outlineOf(shape)?.pointCount ?? 0
    return corners > 0 && corners <= 5 && idsIn(shape, 'clip-path').length === 0
  }

  /** What is done to an element as a whole, when it has been drawn. */
  #addEffects(element: SvgElement, place: Surroundings, box: Box | undefined): void {
    const { attributes, style } = element
    if (attributes.size === 0 && style.size === 0) return
    const share = shareOf(box ?? unitBox)
    const layering = Math.max(1, place.layering)
    const ofStencil = { ...place, markers: [] }
    for (const id of idsIn(element, 'clip-path')) {
      const clip = this.#elementAt(id)
      if (clip && this.#isFrame(clip)) this.#add(costs.shape)
      else if (clip) {
        // Browsers work out all of an outline, however small the part is that they cut by it.
        const clipped = this.drawStored(clip, ofStencil)
        const isOfText = childElements(clip).some(({ name }) => name === 'text')
        const cost = isOfText ? costs.mask : costs.layer
        this.#add(cost * shareOf(clipped ?? unitBox) * layering)
      }
    }
    for (const id of idsIn(element, 'mask')) {
      const mask = this.#elementAt(id)
      if (!mask) continue
      this.#add(costs.mask * regionOf(mask, 'maskUnits', share, place) * layering)
      this.drawStored(mask, ofStencil)
    }
    if (isLayer(element)) this.#add(costs.layer * share * layering)
    const calls = `${attributes.get('filter')} ${style.get('filter')}`
    if (calls.includes('(')) this.#add(filterCallsCost(calls, share, place) * layering)
    for (const id of idsIn(element, 'filter')) {
      const filter = this.#elementAt(id)
      if (filter) this.#add(filterCost(filter, share, place) * layering)
    }
  }
}

/** Of a text that has lists of places, one for each of its letters. */
function placesCost({ attributes }: SvgElement): number {
  const count = (key: string) => attributes.get(key)?.match(/[^\s,]+/g)?.length ?? 0
  return Math.max(
    Math.max(count('x'), count('y')) * costs.placedLetter,
    Math.max(count('dx'), count('dy'), count('rotate')) * costs.movedLetter,
  )
}
