import { pxFromPt } from '#common/css-units.ts'
import { drawnFont } from '#common/fonts/drawn-font.ts'
import type { OfficePackage, Relationship } from '../../container/office-package.ts'
import type { WatermarkJson } from '../../document-json.ts'
import type { ImageNames } from '../../images/image-names.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'

/** Office programs write a watermark as a drawing with this name in every header. */
const watermarkId = /watermark/i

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
  const style = readStyle(shape.attributes.style)
  const angle = Math.round(((Number.parseFloat(style.get('rotation') ?? '0') || 0) + 360) % 360)
  const text = childElement(shape, 'v:textpath')
  if (text) {
    const font = readStyle(text.attributes.style).get('font-family')
    return {
      type: 'text',
      config: {
        angle,
        content: text.attributes.string ?? '',
        color: readColor(shape.attributes.fillcolor),
        opacity: readFraction(childElement(shape, 'v:fill')?.attributes.opacity),
        fontFamily: drawnFont(font?.replace(/["']/g, '') || 'Arial'),
      },
    }
  }
  const image = childElement(shape, 'v:imagedata')?.attributes
  const picture = relationships.get(image?.['r:id'] ?? '')
  if (!picture || picture.external || !file.has(picture.target)) return undefined
  return {
    type: 'image',
    config: {
      angle,
      fileId: images.nameOf(picture.target),
      imageWidth: readSize(style.get('width')),
      imageHeight: readSize(style.get('height')),
      scale: 1,
      faded: image?.gain !== undefined || image?.blacklevel !== undefined,
    },
  }
}

function findShape(parent: XmlElement): XmlElement | undefined {
  for (const child of elements(parent)) {
    if (child.name === 'v:shape') {
      const { id = '', 'o:spid': spid = '' } = child.attributes
      if (watermarkId.test(id) || watermarkId.test(spid)) return child
    } else {
      const found = findShape(child)
      if (found) return found
    }
  }
  return undefined
}

function readStyle(text: string | undefined): ReadonlyMap<string, string> {
  const style = new Map<string, string>()
  for (const declaration of (text ?? '').split(';')) {
    const colon = declaration.indexOf(':')
    if (colon > 0)
      style.set(declaration.slice(0, colon).trim(), declaration.slice(colon + 1).trim())
  }
  return style
}

function readSize(text: string | undefined): number {
  const size = Number.parseFloat(text ?? '') || 0
  return Math.round(text?.endsWith('in') ? size * 96 : pxFromPt(size))
}

/** "silver" is what office programs choose when no one else does. */
function readColor(text: string | undefined): string {
  return /^#[0-9a-f]{6}/i.exec(text ?? '')?.[0].toLowerCase() ?? '#c0c0c0'
}

/** ".5", or "32768f" in 65536ths. */
function readFraction(text: string | undefined): number {
  const value = Number.parseFloat(text ?? '1')
  const fraction = text?.endsWith('f') ? value / 65_536 : value
  return fraction >= 0 && fraction <= 1 ? fraction : 1
}
