import { pictureFrame, presetOfNumber } from '../drawing/vml/shape-numbers.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { framedPicture } from './framed-picture.ts'
import { letteringElements } from './lettering-elements.ts'
import { lineElement } from './line-element.ts'
import { hiddenFlag, letteredFlag, option } from './option-numbers.ts'
import { outlineElement } from './outline-element.ts'
import { fillElement, pictureElement } from './paint-elements.ts'
import type { PaintSource } from './paint-source.ts'
import { type GroupPlace, groupPlaceElement, placeElement, placeMember } from './place-element.ts'
import { plainLetters, wordsOf } from './plain-letters.ts'
import type { ArtBox, Shape } from './shape.ts'
import { uprightBox } from './shape-place.ts'
import { textAnchor } from './text-anchor.ts'
import { textFit } from './text-fit.ts'
import { textFlow } from './text-flow.ts'

/** What the shapes of a text refer to. */
export interface TextShapeSource {
  readonly paint: PaintSource
  /** the blocks of the text in a shape */
  textOf(shape: Shape): readonly XmlElement[] | undefined
  /** The relationship id of the chart that a shape has a picture of. */
  chartId?(shape: Shape): string | undefined
}

/** A shape, picture or group as the drawings of a text hold it; `box` is its upright place in EMU. */
export function textShape(
  shape: Shape,
  box: ArtBox,
  source: TextShapeSource,
): XmlElement | undefined {
  if (shape.options.flag(option.shapeFlags, hiddenFlag)) return undefined
  if (shape.space) return groupElement(shape, { space: shape.space, box }, source)
  const chart = source.chartId?.(shape)
  return chart ? chartElement(chart) : singleElement(shape, box, source)
}

function groupElement(group: Shape, place: GroupPlace, source: TextShapeSource): XmlElement {
  const members = group.members.map(member => {
    const box = member.box && placeMember(member.box, place)
    return box && textShape(member, uprightBox(box, member), source)
  })
  const properties = makeElement('wpg:grpSpPr', {}, [groupPlaceElement(group, place.box)])
  return makeElement('wpg:grpSp', {}, [properties, ...members])
}

/** A picture, lettering, or a shape with or without a text, whichever the shape has. */
function singleElement(shape: Shape, box: ArtBox, source: TextShapeSource): XmlElement {
  const { options } = shape
  const { paint } = source
  const picture = options.number(option.picture) ?? 0
  const id = picture > 0 ? paint.pictureId(picture) : undefined
  const form = [placeElement(shape, box), outlineElement(shape, box)]
  const line = lineElement(shape, paint)
  // Beside the picture of an equation its frame has the equation's text, which would be shown twice.
  const isPicture = id !== undefined && shape.preset === pictureFrame
  const text = isPicture ? undefined : source.textOf(shape)
  if (id && !text) {
    return makeElement('pic:pic', {}, [
      framedPicture(id, options, paint.colors),
      makeElement('pic:spPr', {}, [...form, line]),
    ])
  }
  const words = isLettered(shape) ? wordsOf(options) : undefined
  if (words) {
    return makeElement('wps:wsp', { 'o:spt': shape.preset }, [
      makeElement('wps:spPr', {}, [...form, fillElement(shape, paint), line]),
      ...letteringElements(words, shape, paint),
    ])
  }
  const fill = id
    ? pictureElement('a:blipFill', id, [makeElement('a:stretch')])
    : fillElement(shape, paint)
  return withText([...form, fill, line], text ?? plainLetters(shape), roomElement(shape))
}

export const chartElement = (id: string) => makeElement('c:chart', { 'r:id': id })

function withText(
  look: readonly XmlElement[],
  text: readonly XmlElement[] | undefined,
  room: XmlElement,
): XmlElement {
  return makeElement('wps:wsp', {}, [
    makeElement('wps:spPr', {}, look),
    text && makeElement('wps:txbx', {}, [makeElement('w:txbxContent', {}, text)]),
    room,
  ])
}

/** The texts of old files stay upright when their shape is turned. */
function roomElement({ options }: Shape): XmlElement {
  return makeElement(
    'wps:bodyPr',
    {
      lIns: options.number(option.textLeft),
      tIns: options.number(option.textTop),
      rIns: options.number(option.textRight),
      bIns: options.number(option.textBottom),
      anchor: textAnchor(options).down,
      vert: textFlow(options),
      upright: 1,
    },
    textFit(options),
  )
}

/**
 * Whether the letters, if there are any, are the shape itself. The forms of lettering aren't among the other presets. Some
 * programs store the plain text in a shape of another form there, too.
 */
const isLettered = ({ preset, options }: Shape) =>
  !presetOfNumber.has(preset) || options.flag(option.letterFlags, letteredFlag) === true
