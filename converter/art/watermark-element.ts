/*
 * Writes a shape as a `w:pict` with one `v:shape`, whose style holds size and turn. The fill is
 * written in any case, the picture and the letters only where the options have them. `watermark`
 * doesn't test the name itself: `isWatermark` is a separate question.
 */
import { fixedUnit } from '../drawing/vml/read-vml-values.ts'
import { isWatermarkName } from '../is-watermark-name.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { inPoints, letterFont } from './lettering-elements.ts'
import { option } from './option-numbers.ts'
import type { ArtBox, Shape } from './shape.ts'
import type { ShapeOptions } from './shape-options.ts'
import { turnOf } from './shape-place.ts'
import { readStoredColor } from './stored-color.ts'
import type { TextShapeSource } from './text-shape.ts'

export const isWatermark = (options: ShapeOptions) => isWatermarkName(options.text(option.name))

/** Modern files, too, store watermarks as `w:pict`, by which the reader tells them from other drawings. */
export function watermark(
  { options }: Shape,
  { width, height }: ArtBox,
  { paint }: TextShapeSource,
): XmlElement {
  // Pictures count from 1, so a missing option, 0 or a negative number gives no `v:imagedata`.
  const picture = options.number(option.picture) ?? 0
  // Has no default, unlike the opacity: a missing contrast leaves `gain` undefined, while a stored
  // 0 still becomes `0f`.
  const contrast = options.number(option.pictureContrast)
  // A missing fill color is read as 0. If no color comes back, `fillcolor` stays without a value.
  const color = readStoredColor(options.number(option.fillColor) ?? 0, options, [])
  const shape = makeElement(
    'v:shape',
    {
      id: options.text(option.name),
      style: `width:${inPoints(width)};height:${inPoints(height)};rotation:${turnOf(options)}`,
      fillcolor: color && `#${color}`,
    },
    [
      // "f" stands for parts of `fixedUnit`.
      makeElement('v:fill', { opacity: `${options.number(option.fillOpacity) ?? fixedUnit}f` }),
      picture > 0
        ? makeElement('v:imagedata', {
            'r:id': paint.pictureId(picture),
            gain: contrast === undefined ? undefined : `${contrast}f`,
          })
        : undefined,
      options.data(option.letters) &&
        makeElement('v:textpath', {
          string: options.text(option.letters),
          style: letterFont(options),
        }),
    ],
  )
  return makeElement('w:pict', {}, [shape])
}
