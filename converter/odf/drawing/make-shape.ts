/*
 * Builds the `p:sp` element of a drawn element from its text, paint, outline and place. The text
 * is written first, since its first part decides how far the shape grows, and only then is the
 * final outline asked for. Lettering leaves this path early and becomes a text frame without an
 * outline of its own. Text that shrinks and shapes that grow exclude each other: a shape whose
 * text shrinks keeps its place.
 */
import { fullTurn } from '../../drawing/box.ts'
import { noFill } from '../../drawing/color/no-paint.ts'
import { solidFill } from '../../drawing/color/solid-fill.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, isElement, type XmlElement } from '../../xml/xml-element.ts'
import { readShare } from '../lengths.ts'
import type { Properties } from '../properties.ts'
import { makeTextFrame } from './graphic-frame.ts'
import { growShape } from './grow-shape.ts'
import { makeEffects } from './paint/effects.ts'
import { makeFill } from './paint/fill.ts'
import { keepDirection } from './paint/keep-direction.ts'
import { makeLine } from './paint/line.ts'
import { type Place, transformElement } from './place.ts'
import { makeNames } from './shape-names.ts'
import type { ShapeSource } from './shape-source.ts'
import type { ShapeStyle } from './shape-style.ts'
import { growFrame } from './text/grow-frame.ts'
import { isLettering, makeLettering } from './text/lettering.ts'
import { placeBlock } from './text/place-block.ts'
import { placeLines } from './text/place-lines.ts'
import { shrinkText } from './text/shrink-text.ts'
import { textDirections } from './text/text-directions.ts'
import { textPlace } from './text/text-place.ts'

interface ShapeParts {
  /**
   * The place before any growth; the one that is written may differ.
   */
  readonly place: Place
  /** The outline in a place: a shape that grew with its text has another one. */
  readonly outlineIn: (place: Place) => XmlElement
  readonly style: ShapeStyle
  readonly source: ShapeSource
  /** what holds the text */
  readonly content: XmlElement
}

export function makeShape(element: XmlElement, shape: ShapeParts): XmlElement {
  const { place, outlineIn, style, source } = shape
  const { styles, parts } = source
  const painted = element.name === 'draw:frame' ? 'frame' : 'shape'
  const geometry = childElement(element, 'draw:enhanced-geometry')
  const text = turnText(writeText(shape), geometry)
  const isOpen = element.attributes['draw:kind'] === 'arc'
  // An arc gets no fill, whatever its style says.
  const own = isOpen
    ? noFill
    : keepDirection(makeFill(style.properties, styles, parts, painted, place), place)
  // In texts, frames cover what is behind them.
  const isPaper =
    isNone(own) && painted === 'frame' && source.paper && !isSeenThrough(style.properties)
  // `isPaper` holds only if the source has a paper colour, the frame has no fill and its style
  // doesn't ask for full transparency.
  const fill = isPaper ? solidFill(source.paper) : own
  const line = makeLine(style.properties, styles, painted)
  if (isLettering(geometry)) {
    // Letters without a fill take the solid colour of the line, if it has one, so that they don't
    // vanish.
    const paint = isNone(fill) ? (childElement(line, 'a:solidFill') ?? fill) : fill
    const letters = text.map(body => makeLettering(body, { paint, line, geometry, place }))
    return makeTextFrame(element, place, letters, parts)
  }
  const [body] = text
  const isShrunk = shrinks(element, style)
  // Only the first part of the text is measured. From here on, `seen` has to be used for both the
  // transform and the outline, or the two would disagree in a shape that grew.
  const seen = body && !isShrunk ? growWithText(element, place, body, style, outlineIn) : place
  const effects = makeEffects(style.properties)
  return makeElement('p:sp', {}, [
    makeNames('p:nvSpPr', element, parts),
    makeElement('p:spPr', {}, [transformElement(seen), outlineIn(seen), fill, line, effects]),
    ...(isShrunk ? text.map(one => shrinkText(one, place)) : text),
  ])
}

/**
 * Compares names rather than objects, so any element of this name counts as no fill.
 */
const isNone = (fill: XmlElement): boolean => fill.name === noFill.name

/**
 * Only full transparency counts: a frame that is partly see-through still gets the paper behind
 * its text.
 */
const isSeenThrough = (look: Properties): boolean =>
  readShare(look.get('style:background-transparency')) === 1 ||
  readShare(look.get('draw:opacity')) === 0

/** The shape's text, which stands at the side that its style names. */
function writeText({ place, outlineIn, style, source, content }: ShapeParts): XmlElement[] {
  // An empty side is passed on as it is; the functions that place the text deal with it.
  const side = style.properties.get('draw:textarea-horizontal-align')
  const block = { content, style, styles: source.styles, budget: source.parts.budget }
  // A function, so that an outline is made only when the room for text is asked for. It measures
  // the place before growth, as growing needs the finished text.
  const findPlace = () => textPlace(place, outlineIn(place))
  return source
    .writeText(content, style)
    .map(part =>
      part.name === 'a:bodyPr'
        ? placeBlock(part, side, findPlace, block)
        : placeLines(part, side, findPlace),
    )
}

/**
 * Frames grow by their own box, while custom shapes also need their outline, which tells how much
 * of them is free for text. Other elements keep their place.
 */
function growWithText(
  { name }: XmlElement,
  place: Place,
  body: XmlElement,
  { properties }: ShapeStyle,
  outlineIn: ShapeParts['outlineIn'],
): Place {
  if (name === 'draw:frame') return growFrame(place, body, properties)
  return name === 'draw:custom-shape' ? growShape(place, body, properties, outlineIn) : place
}

/** Text may run up or down in a shape that stands upright itself. */
function turnText(
  text: readonly XmlElement[],
  geometry: XmlElement | undefined,
): readonly XmlElement[] {
  // Without a geometry or an angle this is 0. An angle that `textDirections` doesn't list leaves
  // the text as it is.
  const angle = Number(geometry?.attributes['draw:text-rotate-angle'] ?? 0)
  const vert = textDirections.get(fullTurn(angle))
  if (!vert) return text
  // Sets `vert` over an earlier value and keeps the other attributes. Parts of another name pass
  // through unchanged.
  const turn = (part: XmlElement): XmlElement =>
    part.name === 'a:bodyPr'
      ? makeElement(part.name, { ...part.attributes, vert }, part.children)
      : part
  // In texts, a shape's room stands beside its text, on slides in it.
  return text.map(turn).map(part => ({
    ...part,
    children: part.children.map(child => (isElement(child) ? turn(child) : child)),
  }))
}

/** Their texts never leave their frames: the program breaks lines within words for it, and here the letters get smaller. */
const footers = /^(?:header|footer|date-time|page-number)$/

/**
 * One of the three signs is enough. The class has to match as a whole, so an element without one
 * never counts as a footer.
 */
function shrinks({ attributes }: XmlElement, { properties }: ShapeStyle): boolean {
  return (
    footers.test(attributes['presentation:class'] ?? '') ||
    properties.get('draw:fit-to-size') === 'shrink-to-fit' ||
    properties.get('style:shrink-to-fit') === 'true'
  )
}
