/*
 * Finds the VML shape that serves as a watermark in a piece of a document and turns it into JSON
 * for either text or an image. Both exports rest on the same depth-first search, which takes the
 * first `v:shape` whose `id` or `o:spid` passes `isWatermarkName`. A shape with a `v:textpath`
 * becomes text; any other has to lead to a picture within the package.
 */
import { clamp } from 'es-toolkit'
import { drawnFont } from '#common/fonts/drawn-font.ts'
import type { OfficePackage, Relationship } from '../../container/office-package.ts'
import type { WatermarkJson } from '../../document-json.ts'
import { readVmlColor } from '../../drawing/vml/read-vml-color.ts'
import { readFraction, readVmlDegrees, readVmlLength } from '../../drawing/vml/read-vml-values.ts'
import { readStyle } from '../../drawing/vml/style.ts'
import { firstFamily } from '../../fonts/first-family.ts'
import type { ImageNames } from '../../images/image-names.ts'
import { isWatermarkName } from '../../is-watermark-name.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'

/** silver, which office programs choose when no one else does */
const usualColor = '#c0c0c0'

export function isWatermark(drawing: XmlElement): boolean {
  return findShape(drawing) !== undefined
}

/** The watermark in a header, if there is one. */
export function readWatermark(
  header: XmlElement,
  relationships: ReadonlyMap<string, Relationship>,
  file: OfficePackage,
  images: ImageNames,
): WatermarkJson | undefined {
  const shape = findShape(header)
  if (!shape) return undefined
  const style = readStyle(shape)
  const angle = Math.round(readVmlDegrees(style.get('rotation')))
  const text = childElement(shape, 'v:textpath')
  if (text) {
    const font = firstFamily(readStyle(text).get('font-family'))
    // The value is clamped below, so an opacity read as 1.5 becomes 1 and a negative one 0.
    const opacity = readFraction(childElement(shape, 'v:fill')?.attributes.opacity, 1)
    return {
      type: 'text',
      config: {
        angle,
        content: text.attributes.string ?? '',
        color: readVmlColor(shape.attributes.fillcolor, usualColor),
        opacity: clamp(opacity, 0, 1),
        fontFamily: drawnFont(font || 'Arial'),
      },
    }
  }
  const image = childElement(shape, 'v:imagedata')?.attributes
  const picture = relationships.get(image?.['r:id'] ?? '')
  // Without a picture that the package itself holds there is nothing to show, so the result is
  // undefined although `isWatermark` is true for the same shape.
  if (!picture || picture.external || !file.has(picture.target)) return undefined
  return {
    type: 'image',
    config: {
      angle,
      fileId: images.nameOf(picture.target),
      imageWidth: Math.round(readVmlLength(style.get('width'))),
      imageHeight: Math.round(readVmlLength(style.get('height'))),
      scale: 1,
      faded: image?.gain !== undefined || image?.blacklevel !== undefined,
    },
  }
}

function findShape(parent: XmlElement): XmlElement | undefined {
  for (const child of elements(parent)) {
    if (child.name === 'v:shape') {
      const { id = '', 'o:spid': spid = '' } = child.attributes
      if (isWatermarkName(id) || isWatermarkName(spid)) return child
    } else {
      // Shapes can lie at any depth in other elements, so these are searched in turn. A `v:shape`
      // with another name isn't entered.
      const found = findShape(child)
      if (found) return found
    }
  }
  return undefined
}
