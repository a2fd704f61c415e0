/*
 * Turns one stored shape into a picture, a text shape, a group or a table frame of the modern
 * file. `shapeElement` settles the box and the completed options, drops what nobody sees, and then
 * picks the branch. `groupElement` calls it again for the members and hands down its own space and
 * box, so places are worked out from the outermost group inwards. All branches get their names,
 * links and placeholders from `headElement`.
 */
import { framedPicture } from '../../art/framed-picture.ts'
import { lineElement } from '../../art/line-element.ts'
import { filledFlag, hiddenFlag, option } from '../../art/option-numbers.ts'
import { outlineElement } from '../../art/outline-element.ts'
import { fillElement, showsBackground } from '../../art/paint-elements.ts'
import { type GroupPlace, groupPlaceElement, placeElement } from '../../art/place-element.ts'
import { wholeShadow } from '../../art/shadow-element.ts'
import type { ArtBox, Shape } from '../../art/shape.ts'
import { uprightBox } from '../../art/shape-place.ts'
import { longestLettering } from '../../drawing/drawing-limits.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { PageSource } from '../page-source.ts'
import { letterElement } from './letter-element.ts'
import { letterShadow } from './letter-shadow.ts'
import { paintSource } from './paint-source.ts'
import { readPictureColors } from './picture-colors.ts'
import { boxOf } from './shape-box.ts'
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
  // Counted before the checks below, so a hidden shape costs as much as a shown one.
  source.deck.budget.addElements(elementsOfShape)
  const box = boxOf(shape, group)
  const whole = source.deck.parents.complete(shape)
  // This comes before the branch for groups: a hidden group takes all its members with it, since
  // they are reached only through `groupElement`.
  if (!box || whole.options.flag(option.shapeFlags, hiddenFlag)) return undefined
  const upright = uprightBox(box, whole)
  if (shape.space) return groupElement(shape, { space: shape.space, box: upright }, source)
  const role = readRole(shape)
  const paint = paintSource(source)
  // Pictures count from 1, so 0 and a missing option both mean none. A number without an id also
  // falls through to `textShape`, which keeps the shape's fill, line and text.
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
    framedPicture(id, whole.options, paint.colors, readPictureColors(whole, paint.colors)),
    properties,
  ])
}

/**
 * Words from the `letters` option win over the stored text: blank ones are ignored, and then the
 * ordinary text is read.
 */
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
    // Only the place goes here. Fill, line and shadow belong to the letters and travel in `look`.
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
  // The page line is filled in only on a source that has `pageLines`, and only for a role that
  // names one; other texts stay as stored.
  const text =
    stored && source.pageLines && role.pageLine ? withPageLine(stored, role.pageLine) : stored
  // With no fill there is only the text to cast a shadow, so `letterShadow` is asked where the
  // shape has none of its own.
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
  // A role without a placeholder record has number 0, which maps to undefined, so ordinary shapes
  // get no `p:ph`.
  const frame = placeholder && makeElement('p:ph', { type: placeholder })
  return makeElement(name, {}, [
    makeElement('p:cNvPr', { id, name: options.text(option.name) ?? '' }, [link]),
    makeElement('p:nvPr', {}, frame ? [frame] : []),
  ])
}

function groupElement(group: Shape, place: GroupPlace, source: PageSource): XmlElement {
  const { box } = place
  // Undefined also for a table whose cells overlap or are too many; it is then written below as an
  // ordinary group.
  const table = tableElement(group, place, source)
  if (table) {
    return makeElement('p:graphicFrame', {}, [
      headElement('p:nvGraphicFramePr', group, readRole(group), source),
      { ...placeElement(group, box), name: 'p:xfrm' },
      makeElement('a:graphic', {}, [makeElement('a:graphicData', {}, [table])]),
    ])
  }
  return makeElement('p:grpSp', {}, [
    headElement('p:nvGrpSpPr', group, readRole(group), source),
    makeElement('p:grpSpPr', {}, [groupPlaceElement(group, box)]),
    ...group.members.map(member => shapeElement(member, source, place)),
  ])
}
