import { localChild } from '../../xml/local-name.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { parseHex } from '../color/paint-color.ts'
import { type ColorSource, readColor } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import type { DiagramStyle } from './diagram-style.ts'

/**
 * Some stored shapes of diagrams name the colour of their own filling for their words, or nearly that. These get the text
 * colour of the diagram's style instead.
 */
export function withReadableWords(
  tree: XmlElement,
  source: ColorSource,
  readLook: () => { readonly data: XmlElement | undefined; readonly style: DiagramStyle },
): XmlElement {
  const hidden = new Set(elements(tree).filter(shape => hidesWords(shape, source)))
  if (hidden.size === 0) return tree
  const { data, style } = readLook()
  const labels = new Map(
    childrenNamed(childElement(data, 'dgm:ptLst'), 'dgm:pt').map(point => [
      point.attributes.modelId,
      childElement(point, 'dgm:prSet')?.attributes.presStyleLbl,
    ]),
  )
  const children = elements(tree).map(shape => {
    const label = hidden.has(shape) && labels.get(shape.attributes.modelId)
    const color = label && style.textColorOf(label)
    return color ? withWordsIn(color, shape) : shape
  })
  return { ...tree, children }
}

function hidesWords(shape: XmlElement, source: ColorSource): boolean {
  const words = readColor(localChild(localChild(shape, 'style'), 'fontRef'), source)
  if (!words) return false
  const ground = readPaint(findFill(localChild(shape, 'spPr')), source)
  return ground !== undefined && isHardlySeen(words.color, ground.color)
}

/** How far red, green or blue has to be from the ground's for words to be seen, of 1 */
const leastDistance = 0.1

function isHardlySeen(color: string, ground: string): boolean {
  const parts = parseHex(ground)
  return parseHex(color).every((part, at) => Math.abs(part - parts[at]!) < leastDistance)
}

function withWordsIn(color: XmlElement, shape: XmlElement): XmlElement {
  const style = localChild(shape, 'style')!
  const font = localChild(style, 'fontRef')!
  const replace = (parent: XmlElement, old: XmlElement, own: XmlElement): XmlElement => ({
    ...parent,
    children: parent.children.map(child => (child === old ? own : child)),
  })
  return replace(shape, style, replace(style, font, { ...font, children: [color] }))
}
