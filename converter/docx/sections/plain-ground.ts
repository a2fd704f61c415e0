import type { OfficePackage } from '../../container/office-package.ts'
import { mixColors } from '../../drawing/color/paint-color.ts'
import { pictureIdOf, readVmlColor } from '../../drawing/vml/read-vml-paint.ts'
import { shownImage } from '../../images/shown-image.ts'
import { usualColor } from '../../images/usual-color.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, descendant, isElement, type XmlElement } from '../../xml/xml-element.ts'

/**
 * The main part of a file, in which the ground of its pages has one colour: for a picture its usual one, and for several
 * colours what lies between them. Letters are chosen to be read on it.
 */
export async function withPlainGround(root: XmlElement, file: OfficePackage): Promise<XmlElement> {
  const shape = descendant(root, 'w:background', 'v:background')
  const color = shape && (await colorOf(shape, file))
  if (!color) return root
  const ground = makeElement('w:background', { 'w:color': color.slice(1) })
  const children = root.children.map(child =>
    isElement(child) && child.name === 'w:background' ? ground : child,
  )
  return { ...root, children }
}

async function colorOf(shape: XmlElement, file: OfficePackage): Promise<string | undefined> {
  const fill = childElement(shape, 'v:fill')
  const { type = 'solid', color = shape.attributes.fillcolor, color2 } = fill?.attributes ?? {}
  if (type === 'frame' || type === 'tile') return colorOfPicture(pictureIdOf(fill), file)
  if (type === 'solid' || !color2) return undefined
  const first = readVmlColor(color, '#ffffff')
  const parts = [first, readVmlColor(color2, first)]
  return mixColors(parts.map(part => ({ color: part, opacity: 1, weight: 1 }))).color
}

async function colorOfPicture(
  id: string | undefined,
  file: OfficePackage,
): Promise<string | undefined> {
  const picture = file.relationshipsOf(file.mainPart).get(id ?? '')
  if (!picture || picture.external) return undefined
  try {
    const bytes = file.readBytes(picture.target)
    const image = bytes && (await shownImage(bytes, picture.target))
    return image && (await usualColor(image))
  } catch (error) {
    console.warn("The picture behind the pages can't be read.", error)
    return undefined
  }
}
