import { combined } from '../matrix.ts'
import { Allowance } from '../painting/allowance.ts'
import { svgCosts as costs, mostOfDrawing } from '../painting/costs.ts'
import { type Box, boxAround, shareOf } from './box.ts'
import { addEffects } from './effects-cost.ts'
import { styleOf } from './element-styles.ts'
import { lengthOf } from './lengths.ts'
import { outlineOf } from './outline.ts'
import { dashesCost, outlineCost } from './outline-cost.ts'
import { addPaint } from './paint-cost.ts'
import { type Painter, TooMuch } from './painter.ts'
import { maximalDepth } from './parse-svg.ts'
import { placeOf, type Surroundings, within, withinRoot } from './surroundings.ts'
import { childElements, type SvgElement } from './svg-element.ts'
import { drawText } from './text-cost.ts'
import { viewWithin } from './view-box.ts'

/** ms. Undefined when it takes more than `most`: with that a page stands still. */
export function paintingCost(root: SvgElement, most = mostOfDrawing): number | undefined {
  const counter = new PaintingCounter(most)
  try {
    counter.read(root)
    counter.drawStored(root, withinRoot(root))
    return counter.cost
  } catch (error) {
    if (error instanceof TooMuch) return undefined
    throw error
  }
}

/** of markers that don't say theirs */
const usualMarkerSize = '3'

/**
 * Goes through a drawing as browsers do, with every part as often as it is used, and adds up what that costs them. Gives up
 * at too high a cost, and at elements that are too deep in each other: browsers follow these by recursion.
 */
class PaintingCounter implements Painter {
  readonly #allowance: Allowance
  #depth = 0
  readonly #elements = new Map<string, SvgElement>()
  /** those being drawn: browsers draw nothing of one that uses itself */
  readonly #open = new Set<SvgElement>()

  constructor(most: number) {
    this.#allowance = new Allowance(most)
  }

  get cost(): number {
    return this.#allowance.spent
  }

  add(cost: number): void {
    if (!this.#allowance.spend(cost)) throw new TooMuch()
  }

  /** Finds the elements that others may refer to, and counts what it takes to read all outlines. */
  read(element: SvgElement): void {
    const { attributes } = element
    const id = attributes.get('id')
    if (id !== undefined) this.#elements.set(id, element)
    const outline = attributes.get('d') ?? attributes.get('points')
    if (outline !== undefined) this.add(outline.length * costs.pathLetter)
    for (const child of childElements(element)) this.read(child)
  }

  elementAt(address: string | undefined): SvgElement | undefined {
    return address === undefined ? undefined : this.#elements.get(address.replace(/^#/, ''))
  }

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

  #enter(element: SvgElement, place: Surroundings, draw: () => Box | undefined): Box | undefined {
    if (this.#open.has(element)) return undefined
    this.add(costs.shape)
    this.#depth += 1
    if (this.#depth > maximalDepth) throw new TooMuch()
    this.#open.add(element)
    const box = draw()
    addEffects(element, place, box, this)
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
        return drawText(element, place, this)
      case 'image':
        this.add(element.pictureCost)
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
    const used = this.elementAt(element.attributes.get('href'))
    if (!used) return undefined
    if (used.name === 'symbol' || used.name === 'svg') {
      // The size may stand at what is used, or where it is used.
      const size = new Map([...used.attributes, ...element.attributes])
      return this.drawStored(used, { ...place, ...viewWithin(used, size, place) })
    }
    const [x, y] = ['x', 'y'].map(key => lengthOf(element.attributes.get(key) ?? '0'))
    return this.#draw(used, { ...place, matrix: combined(place.matrix, [1, 0, 0, 1, x!, y!]) })
  }

  #drawShape(element: SvgElement, place: Surroundings): Box {
    const outline = outlineOf(element)
    if (!outline) return { left: 0, top: 0, right: 0, bottom: 0 }
    const box = placeOf(outline, place)
    this.add(outlineCost(outline, box, place))
    this.add(dashesCost(outline, element.attributes, place))
    for (const id of place.markers) this.#drawMarkers(id, outline.pointCount, place)
    addPaint(shareOf(box), place, this)
    return box
  }

  #drawMarkers(id: string, count: number, place: Surroundings): void {
    const marker = this.elementAt(id)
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
    this.add((this.cost - before) * (count - 1))
  }
}
