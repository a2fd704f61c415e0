import type { DrawingSource } from '../../drawing/drawing-source.ts'
import { readPictureSource } from '../../drawing/read-picture-source.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'

/** The picture before the paragraphs of a style or a single one, by the name that it is stored under. */
export function pictureBefore(properties: XmlElement, source: DrawingSource): string | undefined {
  const bullet = childElement(properties, 'a:buBlip')
  return bullet && readPictureSource(bullet, source)?.name
}

const namedStyles = new WeakMap<XmlElement, XmlElement>()

/**
 * A list style of the page of `source`, with the names of its markers' pictures in place of relationship ids. Texts of
 * other pages inherit the style, and there the same ids mean other parts.
 */
export function withNamedPictures(style: XmlElement, source: DrawingSource): XmlElement {
  let named = namedStyles.get(style)
  if (!named) {
    const hasPictures = elements(style).some(level => childElement(level, 'a:buBlip'))
    named = hasPictures ? namePictures(style, source) : style
    namedStyles.set(style, named)
  }
  return named
}

function namePictures(style: XmlElement, source: DrawingSource): XmlElement {
  const levels = elements(style).map(level => {
    const picture = pictureBefore(level, source)
    if (!picture) return level
    const children = elements(level).map(child =>
      child.name === 'a:buBlip' ? { ...child, attributes: { picture } } : child,
    )
    return { ...level, children }
  })
  return { ...style, children: levels }
}
