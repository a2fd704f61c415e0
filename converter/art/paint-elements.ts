import { noFill } from '../drawing/color/no-paint.ts'
import { pictureFrame, presetOfNumber } from '../drawing/vml/shape-numbers.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { gradientElement } from './gradient-element.ts'
import { filledFlag, fillTypes, option } from './option-numbers.ts'
import type { PaintSource } from './paint-source.ts'
import { patternName, unknownPattern } from './pattern-name.ts'
import { arc, type Shape } from './shape.ts'
import type { ShapeOptions } from './shape-options.ts'
import { colorElement, storedPaint } from './stored-paint.ts'

/** Shapes that show a picture are painted only where they say so. */
export const isPainted = ({ preset }: Shape) => preset !== pictureFrame

/** Whether the shape shows the part of the page's background that lies behind it. */
export function showsBackground(shape: Shape): boolean {
  return isFilled(shape) && shape.options.number(option.fillType) === fillTypes.behind
}

const isFilled = (shape: Shape) =>
  shape.options.flag(option.fillFlags, filledFlag) ?? (isPainted(shape) && shape.preset !== arc)

export function fillElement(shape: Shape, source: PaintSource): XmlElement {
  if (!isFilled(shape)) return noFill
  const { options } = shape
  const type = options.number(option.fillType) ?? fillTypes.solid
  const paint = colorElement(storedPaint.fill, options, source)
  if (type === fillTypes.texture || type === fillTypes.picture) {
    const own = options.data(option.fillPicture)
    const picture = own
      ? source.ownPictureId?.(own)
      : source.pictureId(options.number(option.fillPicture) ?? 0)
    const layout = type === fillTypes.texture ? 'a:tile' : 'a:stretch'
    if (picture) return pictureElement('a:blipFill', picture, [makeElement(layout)])
  }
  if (type === fillTypes.pattern) {
    const ground = colorElement(storedPaint.ground, options, source)
    const picture = source.pictureOf(options.number(option.fillPicture) ?? 0)
    const prst = picture?.extension === 'bmp' ? patternName(picture.bytes) : unknownPattern
    return makeElement('a:pattFill', { prst }, [
      makeElement('a:fgClr', {}, [paint]),
      makeElement('a:bgClr', {}, [ground]),
    ])
  }
  const frames = isBox(shape) ? 'rect' : 'shape'
  return plainFill(options, source, frames) ?? makeElement('a:solidFill', {}, [paint])
}

/** Whether the outline is that of the shape's place, with round corners or without: unknown ones are drawn so, too. */
const isBox = ({ preset }: Shape) =>
  /^(?:rect|roundRect)$/.test(presetOfNumber.get(preset) ?? 'rect')

/**
 * One colour, or several that run into each other. Undefined for pictures and patterns. `frames` is for colours that
 * spread from a place inside: they form rectangles, or smaller copies of the shape's outline.
 */
export function plainFill(
  options: ShapeOptions,
  source: PaintSource,
  frames: 'rect' | 'shape' = 'rect',
): XmlElement | undefined {
  const type = options.number(option.fillType) ?? fillTypes.solid
  if (type >= fillTypes.firstGradient && type < fillTypes.behind) {
    return gradientElement(options, source, frames)
  }
  if (type > fillTypes.solid) return undefined
  const color = colorElement(storedPaint.fill, options, source)
  return makeElement('a:solidFill', {}, [color])
}

export function pictureElement(
  name: string,
  id: string,
  layout: readonly XmlElement[],
  effects: readonly XmlElement[] = [],
): XmlElement {
  return makeElement(name, {}, [makeElement('a:blip', { 'r:embed': id }, effects), ...layout])
}
