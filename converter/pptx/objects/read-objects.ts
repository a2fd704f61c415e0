import { readBox, uprightBox } from '../../drawing/box.ts'
import { type Figure, isPicture, type ShapeFigure } from '../../drawing/figure.ts'
import type { FigureFrame } from '../../drawing/figure-frame.ts'
import { readGroupFrame } from '../../drawing/group-frame.ts'
import { readGroupShadow } from '../../drawing/group-shadow.ts'
import { readAlternates, readFigures } from '../../drawing/read-figures.ts'
import { findFill, readFill } from '../../drawing/read-fill.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { localChild, localName } from '../../xml/local-name.ts'
import { childElement, descendant, elements, type XmlElement } from '../../xml/xml-element.ts'
import { backgroundBehind } from '../pages/background.ts'
import { completeShape } from '../pages/complete-shape.ts'
import type { PageContext } from '../pages/page-context.ts'
import { type Placeholder, placeholderOn, shapeNames } from '../pages/placeholders.ts'
import { readLetterShadow } from '../text/letter-shadow.ts'
import { readLegacyPicture } from './legacy-picture.ts'
import type { PageFigure, PageObject } from './page-object.ts'
import { usualPlace } from './usual-place.ts'

/**
 * Reads one child of a page's tree of shapes: what of it is seen, back to front. The members of groups come
 * one by one. Placeholders are the slides' alone: in layouts and masters nobody sees them.
 */
export function readObjects(shape: XmlElement, context: PageContext): PageObject[] {
  const objects = readPlaced(shape, context, { depth: 0, page: context.size })
  return objects.map(object =>
    object.showsGround ? { ...object, figure: withBackground(object.figure, context) } : object,
  )
}

function readPlaced(shape: XmlElement, context: PageContext, frame: FigureFrame): PageObject[] {
  const kind = localName(shape)
  if (kind === 'AlternateContent') {
    const { page } = context
    return readAlternates(shape, page.source, (alternate, source) => {
      const own = source === page.source ? context : { ...context, page: { ...page, source } }
      return elements(alternate).flatMap(child => readPlaced(child, own, frame))
    })
  }
  if (kind === 'control') return readControl(shape, context, frame)
  const names = localChild(shapeNames(shape), 'cNvPr')
  if (readFlag(names?.attributes.hidden)) return []
  const ties = readLinkAndComments(names, context)
  const objects =
    kind === 'grpSp' ? readGroup(shape, context, frame) : readMember(shape, context, frame)
  // That of a group would be read out for each of its pictures.
  const alt = kind === 'grpSp' ? undefined : names?.attributes.descr?.trim()
  return objects.map(object => ({ ...ties, ...(alt && { alt }), ...object }))
}

/** Of a shape or group; they hold for all that it consists of, but for members that have their own. */
function readLinkAndComments(
  names: XmlElement | undefined,
  { page, text, comments }: PageContext,
): Pick<PageObject, 'link' | 'comments'> {
  const link = text.links.read(childElement(names, 'a:hlinkClick'), page.source.relationships)
  const own = comments?.onShapes.get(names?.attributes.id ?? '')
  return { ...(link && { link }), ...(own && { comments: own }) }
}

function readMember(shape: XmlElement, context: PageContext, frame: FigureFrame): PageObject[] {
  const placeholder = placeholderOn(context.page, shape)
  if (placeholder && context.page.level !== 'slide') return []
  const table = descendant(shape, 'a:graphic', 'a:graphicData', 'a:tbl')
  if (!table) return readShape(shape, placeholder, context, frame)
  const box = readBox(localChild(shape, 'xfrm')) ?? uprightBox(0, 0)
  return [{ figure: { kind: 'table', box, table } }]
}

function readShape(
  shape: XmlElement,
  placeholder: Placeholder | undefined,
  context: PageContext,
  frame: FigureFrame,
): PageObject[] {
  const { page, size } = context
  const whole = completeShape(shape, placeholder, page)
  const isPlaced = childElement(localChild(whole, 'spPr'), 'a:xfrm') !== undefined
  const mayHaveText = localName(shape) === 'sp'
  // Office programs don't draw a shape without a place, unless it is a placeholder: that has one from its layout.
  if (mayHaveText && !placeholder && !isPlaced) return []
  // A frame that was filled with a picture or the like is no placeholder any more.
  const holder = mayHaveText ? placeholder : undefined
  const figures = readFigures(whole, page.source, frame)
  const placed =
    holder && !isPlaced
      ? figures.map(figure => ({ ...figure, box: usualPlace(holder, size) }))
      : figures
  const shown = placed.length
    ? placed.map(figure => withLetterShadow(figure, context))
    : readLegacyPicture(shape, page.source)
  const seen = [...groundOf(shape, shown, context), ...shown]
  const showsGround = readFlag(shape.attributes.useBgFill)
  return seen.map(figure => ({ figure, placeholder: holder, ...(showsGround && { showsGround }) }))
}

const withBackground = (figure: PageFigure, context: PageContext): PageFigure =>
  figure.kind === 'shape' ? { ...figure, fill: backgroundBehind(figure.box, context) } : figure

/**
 * Letters may have a shadow of their own. Where the box has neither fill nor line, only its letters are seen, and their
 * shadow is written as the box's, unless that has one itself.
 */
function withLetterShadow(figure: Figure, { page }: PageContext): Figure {
  if (figure.kind !== 'shape') return figure
  const { text, fill, line, shadow } = figure
  if (!text || !('children' in text.content)) return figure
  const ofLetters = readLetterShadow(text.content, page.source)
  if (!ofLetters) return figure
  if (fill || line) return { ...figure, text: { ...text, shadow: ofLetters } }
  return shadow ? figure : { ...figure, shadow: ofLetters }
}

/** What a picture is seen on where it is transparent. */
function groundOf(
  shape: XmlElement,
  [figure]: readonly Figure[],
  { page }: PageContext,
): ShapeFigure[] {
  if (localName(shape) !== 'pic' || figure?.kind !== 'shape') return []
  const { box, outline, fill } = figure
  if (!fill || !isPicture(fill) || fill.isOpaque) return []
  const ground = readFill(findFill(localChild(shape, 'spPr')), page.source)
  return ground ? [{ kind: 'shape', box, outline, fill: ground }] : []
}

/** Controls, such as players, don't work here. The picture that the file has of them is shown. */
function readControl(control: XmlElement, context: PageContext, frame: FigureFrame): PageObject[] {
  const picture = localChild(control, 'pic')
  if (picture) return readPlaced(picture, context, frame)
  return readLegacyPicture(control, context.page.source).map(figure => ({ figure }))
}

function readGroup(group: XmlElement, context: PageContext, frame: FigureFrame): PageObject[] {
  const { inner, place } = readGroupFrame(group, context.page.source, frame)
  const members = elements(group)
    .flatMap(child => readPlaced(child, context, inner))
    .map(object => ({ ...object, figure: place(object.figure) }))
  const figures = members.map(({ figure }) => figure)
  const shadows = readGroupShadow(group, context.page.source, figures)
  return [...shadows.map(figure => ({ figure })), ...members]
}
