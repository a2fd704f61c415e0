/*
 * Turns a header shape into a `w:pict` holding a VML shape with its text on a path, or gives
 * undefined where the shape is no watermark. The shape has to pass two tests, its name and its
 * text path, before any style is read.
 */
import { isWatermarkName } from '../../is-watermark-name.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readPlace } from '../drawing/place.ts'
import { readColor, readShare } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { plainText } from '../plain-text.ts'

/** The watermark that a shape in a header is, as modern files write it. */
export function findWatermark(shape: XmlElement, styles: OdfStyles): XmlElement | undefined {
  const { attributes } = shape
  const geometry = childElement(shape, 'draw:enhanced-geometry')?.attributes
  if (!isWatermarkName(attributes['draw:name'])) return undefined
  if (geometry?.['draw:text-path'] !== 'true') return undefined
  const look = styles.propertiesOf('graphic', attributes['draw:style-name'])
  const text = styles.changesOf('paragraph', attributes['draw:text-style-name'])
  const font = styles.fontNamed(text.get('style:font-name') ?? 'Arial')
  // Without a fill colour the text is `c0c0c0`, and without an opacity it is fully opaque. The
  // turn is in radians and VML takes degrees, so π/4 becomes `rotation:45`. Line breaks become
  // spaces, as the text goes into one attribute.
  return makeElement('w:pict', {}, [
    makeElement(
      'v:shape',
      {
        // tells it from other drawings
        id: 'WaterMark',
        fillcolor: `#${readColor(look.get('draw:fill-color')) ?? 'c0c0c0'}`,
        style: `rotation:${Math.round((readPlace(shape).turn * 180) / Math.PI)}`,
      },
      [
        makeElement('v:fill', { opacity: readShare(look.get('draw:opacity')) ?? 1 }),
        makeElement('v:textpath', {
          string: plainText(shape).replaceAll('\n', ' '),
          style: `font-family:${font}`,
        }),
      ],
    ),
  ])
}
