import type { XmlElement } from '../../xml/xml-element.ts'

/** The declarations of a shape's `style`, by name in lower case. */
export type VmlStyle = ReadonlyMap<string, string>

export function readStyle(element: XmlElement | undefined): VmlStyle {
  const declarations = (element?.attributes.style ?? '').split(';').flatMap(part => {
    const at = part.indexOf(':')
    if (at < 0) return []
    return [[part.slice(0, at).trim().toLowerCase(), part.slice(at + 1).trim()] as const]
  })
  return new Map(declarations)
}

/** Whether a shape has a place of its own, and none in a line of text. */
export const isOutOfLine = (shape: XmlElement): boolean =>
  readStyle(shape).get('position') === 'absolute'
