import type { XmlElement } from '../../xml/xml-element.ts'

/** Texts of other kinds are written as the elements that a Word file would have for them. */
export function wordElement(
  name: string,
  attributes: Readonly<Record<string, string>> = {},
  children: XmlElement['children'] = [],
): XmlElement {
  return { name, attributes, children }
}

/** A property with its value, such as the size of a font. */
export function property(name: string, value: string | number): XmlElement {
  return wordElement(name, { 'w:val': String(value) })
}

export function textRun(text: string, properties: readonly XmlElement[] = []): XmlElement {
  const content = text
    .split(/([\n\t])/)
    .filter(piece => piece !== '')
    .map(piece => {
      if (piece === '\n') return wordElement('w:br')
      if (piece === '\t') return wordElement('w:tab')
      return wordElement('w:t', { 'xml:space': 'preserve' }, [piece])
    })
  return wordElement('w:r', {}, [wordElement('w:rPr', {}, properties), ...content])
}
