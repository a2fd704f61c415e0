import { framedPicture } from '../../art/framed-picture.ts'
import { lineElement } from '../../art/line-element.ts'
import { filledFlag, hiddenFlag, option } from '../../art/option-numbers.ts'
import { outlineElement } from '../../art/outline-element.ts'
import { fillElement, showsBackground } from '../../art/paint-elements.ts'
import type { PaintSource } from '../../art/paint-source.ts'
import {
  type GroupPlace,
  groupPlaceElement,
  placeElement,
  placeMember,
} from '../../art/place-element.ts'
import { readRecord } from '../../art/records.ts'
import { wholeShadow } from '../../art/shadow-element.ts'
import type { ArtBox, Shape } from '../../art/shape.ts'
import { uprightBox } from '../../art/shape-place.ts'
import { readStoredPicture } from '../../art/stored-picture.ts'
import { attempt } from '../../attempt.ts'
import type { BinaryView } from '../../container/binary-view.ts'
import { longestLettering } from '../../drawing/drawing-limits.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { emuOf } from '../deck-lengths.ts'
import type { PageSource } from '../page-source.ts'
import { letterElement } from './letter-element.ts'
import { letterShadow } from './letter-shadow.ts'
import { readPictureColors } from './picture-colors.ts'
import { readRole, type ShapeRole } from './shape-role.ts'
import { readShapeText, textElement, withPageLine } from './shape-text.ts'
import { tableElement } from './table-element.ts'

/** What a shape becomes beside its text, roughly */
const elementsOfShape = 20

/** A shape or group as an element of the modern file; undefined for one that nobody sees. */
export function shapeElement(
  shape: Shape,
  source: PageSource,
  group?: GroupPlace,
): XmlElement | undefined {
  source.deck.budget.addElements(elementsOfShape)
  const box = boxOf(shape, group)
  const whole = source.deck.parents.complete(shape)
  if (!box || whole.options.flag(option.shapeFlags, hiddenFlag)) return undefined
  const upright = uprightBox(box, whole)
  if (shape.space) return groupElement(shape, upright, source)
  const role = readRole(shape)
  const paint = paintSource(source)
  const picture = whole.options.number(option.picture) ?? 0
  const id = picture > 0 ? paint.pictureId(picture) : undefined
  if (!id) return textShape(whole, upright, role, source)
  const properties = makeElement('p:spPr', {}, [
    placeElement(whole, upright),
    outlineElement(whole, upright),
    // Some pictures are transparent, such as formulas, and only readable on the colour that fills their frame.
    whole.options.flag(option.fillFlags, filledFlag) ? fillElement(whole, paint) : undefined,
    lineElement(whole, paint),
    wholeShadow(whole, paint.colors),
  ])
  return makeElement('p:pic', {}, [
    headElement('p:nvPicPr', whole, role, source),
    framedPicture(id, whole.options, source.look.colors, readPictureColors(whole, paint.colors)),
    properties,
  ])
}

/** What shapes and backgrounds of a page are painted with. */
export function paintSource({ deck, part, look }: PageSource): PaintSource {
  const read = (number: number) =>
    readStoredPicture(deck.document.pictures[number - 1], deck.stored.pictures, deck.budget)
  return {
    colors: look.colors,
    pictureId: number => deck.media.idOf(part, String(number), () => read(number)),
    // A picture that stands in the shape itself is known by its place in the file.
    ownPictureId: picture =>
      deck.media.idOf(part, `own ${picture.bytes.byteOffset}`, () =>
        readStoredPicture(readRecord(picture, 0), deck.stored.pictures, deck.budget),
      ),
    pictureOf: number => attempt('A picture', () => read(number)),
  }
}

function textShape(
  shape: Shape,
  box: ArtBox,
  role: ShapeRole,
  source: PageSource,
): XmlElement | undefined {
  const paint = paintSource(source)
  const fill = fillElement(shape, paint)
  const head = headElement('p:nvSpPr', shape, role, source)
  const words = shape.options.text(option.letters)?.slice(0, longestLettering)
  if (words?.trim()) {
    const properties = makeElement('p:spPr', {}, [placeElement(shape, box)])
    const shadow = wholeShadow(shape, paint.colors)
    const look = { fill, line: lineElement(shape, paint), shadow }
    return makeElement('p:sp', {}, [
      head,
      properties,
      letterElement(words, shape, box, look, paint.colors),
    ])
  }
  const stored = readShapeText(shape, source)
  const text =
    stored && source.pageLines && role.pageLine ? withPageLine(stored, role.pageLine) : stored
  const properties = makeElement('p:spPr', {}, [
    placeElement(shape, box),
    outlineElement(shape, box),
    fill,
    lineElement(shape, paint),
    wholeShadow(shape, paint.colors) ??
      (text && fill.name === 'a:noFill' ? letterShadow(text, source) : undefined),
  ])
  const useBgFill = showsBackground(shape) ? 1 : undefined
  return makeElement('p:sp', { useBgFill }, [
    head,
    properties,
    text && textElement(text, shape, role, source),
  ])
}

function headElement(
  name: string,
  { id, options }: Shape,
  { placeholder, action }: ShapeRole,
  { deck, part }: PageSource,
): XmlElement {
  const link = action && deck.links.elementOf(action, part)
  const frame = placeholder && makeElement('p:ph', { type: placeholder })
  return makeElement(name, {}, [
    makeElement('p:cNvPr', { id, name: options.text(option.name) ?? '' }, [link]),
    makeElement('p:nvPr', {}, frame ? [frame] : []),
  ])
}

function groupElement(group: Shape, box: ArtBox, source: PageSource): XmlElement {
  const table = tableElement(group, box, source, paintSource(source))
  if (table) {
    return makeElement('p:graphicFrame', {}, [
      headElement('p:nvGraphicFramePr', group, readRole(group), source),
      { ...placeElement(group, box), name: 'p:xfrm' },
      makeElement('a:graphic', {}, [makeElement('a:graphicData', {}, [table])]),
    ])
  }
  const place = { space: group.space!, box }
  return makeElement('p:grpSp', {}, [
    headElement('p:nvGrpSpPr', group, readRole(group), source),
    makeElement('p:grpSpPr', {}, [groupPlaceElement(group, box)]),
    ...group.members.map(member => shapeElement(member, source, place)),
  ])
}

function boxOf({ place, box }: Shape, group: GroupPlace | undefined): ArtBox | undefined {
  if (!group) return place && readPlace(place)
  return box && placeMember(box, group)
}

/**
 * Places are stored in 576ths of an inch. The sides of the longer form begin with the left one, those of the shorter with
 * the upper one.
 */
function readPlace(place: BinaryView): ArtBox | undefined {
  if (place.length < 8) return undefined
  const isLong = place.length >= 16
  const sideAt = (index: number) => emuOf(isLong ? place.i32(index * 4) : place.i16(index * 2))
  const [left, top] = isLong ? [sideAt(0), sideAt(1)] : [sideAt(1), sideAt(0)]
  const [right, bottom] = [sideAt(2), sideAt(3)]
  return { left, top, width: right - left, height: bottom - top }
}
