/*
 * Replaces the VML fill behind a document's pages by a single `w:color`. `withPlainGround` looks
 * for the background's shape, and `colorOf` either mixes the two colours of its fill or has
 * `colorOfPicture` find the usual one of a picture. Undefined from them means that there is
 * nothing to replace, and the root is then returned as it came.
 */
import type { OfficePackage } from '../../container/office-package.ts'
import { mixColors } from '../../drawing/color/paint-color.ts'
import { readVmlColor } from '../../drawing/vml/read-vml-color.ts'
import { pictureIdOf } from '../../drawing/vml/read-vml-picture.ts'
import { shownImage } from '../../images/shown-image.ts'
import { usualColor } from '../../images/usual-color.ts'
import { makeElement } from '../../xml/make-element.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import { childElement, descendant, type XmlElement } from '../../xml/xml-element.ts'

/**
 * The main part of a file with one colour behind its pages, by which the colour of letters is chosen: the one that most of a
 * picture has, or the mean of several colours.
 */
export async function withPlainGround(root: XmlElement, file: OfficePackage): Promise<XmlElement> {
  const shape = descendant(root, 'w:background', 'v:background')
  const color = shape && (await colorOf(shape, file))
  if (!color) return root
  // `w:color` holds bare hex digits, so the leading number sign has to go.
  const ground = makeElement('w:background', { 'w:color': color.slice(1) })
  return replaceChildren(root, child => (child.name === 'w:background' ? ground : child))
}

async function colorOf(shape: XmlElement, file: OfficePackage): Promise<string | undefined> {
  const fill = childElement(shape, 'v:fill')
  const { type = 'solid', color = shape.attributes.fillcolor, color2 } = fill?.attributes ?? {}
  if (type === 'frame' || type === 'tile') return colorOfPicture(pictureIdOf(fill), file)
  // Such a fill has one colour at most, so the `w:color` of the file stays.
  if (type === 'solid' || !color2) return undefined
  const first = readVmlColor(color, '#ffffff')
  const parts = [first, readVmlColor(color2, first)]
  // Equal weights give the plain mean, whatever room the fill gives each colour.
  return mixColors(parts.map(part => ({ color: part, opacity: 1, weight: 1 }))).color
}

async function colorOfPicture(
  id: string | undefined,
  file: OfficePackage,
): Promise<string | undefined> {
  const picture = file.relationshipsOf(file.mainPart).get(id ?? '')
  // A linked picture lies outside the package, which has no bytes of it.
  if (!picture || picture.external) return undefined
  try {
    const bytes = file.readBytes(picture.target)
    const image = bytes && (await shownImage(bytes, picture.target))
    return image && (await usualColor(image))
  } catch (error) {
    // A broken picture must not end the conversion: the pages keep the colour that the file names.
    console.warn("The picture behind the pages can't be read.", error)
    return undefined
  }
}
