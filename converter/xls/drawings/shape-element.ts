import { framedPicture } from '../../art/framed-picture.ts'
import { lineElement } from '../../art/line-element.ts'
import { hiddenFlag, option } from '../../art/option-numbers.ts'
import { outlineElement } from '../../art/outline-element.ts'
import { fillElement } from '../../art/paint-elements.ts'
import type { PaintSource } from '../../art/paint-source.ts'
import {
  type GroupPlace,
  groupPlaceElement,
  placeElement,
  placeMember,
} from '../../art/place-element.ts'
import { shadowElement } from '../../art/shadow-element.ts'
import type { ArtBox, Shape } from '../../art/shape.ts'
import { uprightBox } from '../../art/shape-place.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** What the shapes of a sheet refer to. */
export interface ShapeSource {
  readonly paint: PaintSource
  readonly budget: ReadingBudget
  /** Whether the program shows the shape in another way, such as a note or the arrow of a filter. */
  isNoDrawing(shape: Shape): boolean
  /** what shows the chart of a shape */
  chartOf(shape: Shape, box: ArtBox): XmlElement | undefined
  textOf(shape: Shape): XmlElement | undefined
}

/** elements that a shape usually becomes, for the budget */
const elementsOfShape = 20

export const isHidden = ({ options }: Shape): boolean =>
  options.flag(option.shapeFlags, hiddenFlag) === true

/** A shape, picture, chart or group at its place on the sheet. Undefined for one that nobody sees. */
export function shapeElement(
  shape: Shape,
  box: ArtBox,
  source: ShapeSource,
): XmlElement | undefined {
  source.budget.addElements(elementsOfShape)
  const { options } = shape
  if (isHidden(shape) || source.isNoDrawing(shape)) return undefined
  const upright = uprightBox(box, shape)
  if (shape.space) return groupElement(shape, { space: shape.space, box: upright }, source)
  const chart = source.chartOf(shape, upright)
  if (chart) return chart
  const picture = options.number(option.picture) ?? 0
  const id = picture > 0 ? source.paint.pictureId(picture) : undefined
  const look = [placeElement(shape, upright), outlineElement(shape, upright)]
  const line = lineElement(shape, source.paint)
  if (id) {
    return makeElement('xdr:pic', {}, [
      framedPicture(id, options, source.paint.colors),
      makeElement('xdr:spPr', {}, [...look, line]),
    ])
  }
  const fill = fillElement(shape, source.paint)
  const shadow = shadowElement(shape, fill, source.paint.colors)
  return makeElement('xdr:sp', {}, [
    makeElement('xdr:spPr', {}, [...look, fill, line, shadow]),
    source.textOf(shape),
  ])
}

function groupElement(group: Shape, place: GroupPlace, source: ShapeSource): XmlElement {
  return makeElement('xdr:grpSp', {}, [
    makeElement('xdr:grpSpPr', {}, [groupPlaceElement(group, place.box)]),
    ...group.members.map(member =>
      member.box ? shapeElement(member, placeMember(member.box, place), source) : undefined,
    ),
  ])
}
