import type { NodeJson } from '../../document-json.ts'
import type { ColorSource } from '../../drawing/color/read-color.ts'
import type { Shadow } from '../../drawing/figure.ts'
import { readShadow } from '../../drawing/read-shadow.ts'
import { readInteger } from '../../drawing/read-values.ts'
import { shadowMark } from '../../drawing/shadow-mark.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'

/**
 * The shadow of a text's first letters, which counts for all of it. `body` has all styles that hold for it, the
 * nearest first.
 */
export function readLetterShadow(body: XmlElement, source: ColorSource): Shadow | undefined {
  const paragraph = childrenNamed(body, 'a:p').find(one => childElement(one, 'a:r'))
  if (!paragraph) return undefined
  const level = readInteger(childElement(paragraph, 'a:pPr')?.attributes.lvl) + 1
  const styles = elements(body).filter(({ name }) => /^(?:a:lst|p:\w+)Style$/.test(name))
  const looks = [
    childElement(childElement(paragraph, 'a:r'), 'a:rPr'),
    ...styles.map(style => childElement(childElement(style, `a:lvl${level}pPr`), 'a:defRPr')),
  ]
  // An empty list stands for no shadow.
  const effects = looks.map(look => childElement(look, 'a:effectLst')).find(Boolean)
  return readShadow(effects, source)
}

/**
 * The shade below embossed letters. These have the colour of what is behind them, so that only their shade shows them. It is
 * the last of their effects. `look` is `a:rPr` or the like.
 */
export function readRelief(look: XmlElement, source: ColorSource): Shadow | undefined {
  const effects = childElement(look, 'a:effectDag')
  if (!effects) return undefined
  const shade = elements(effects)
    .map(effect => readShadow(effect, source))
    .findLast(Boolean)
  // Browsers take long for blurred shadows, and a page may have thousands.
  return shade && { ...shade, blur: 0 }
}

/** The same text with letters that throw a shadow, except those with a gradient: it would show through them. */
export function withLetterShadow(paragraphs: NodeJson[], shadow: Shadow | undefined): NodeJson[] {
  if (!shadow) return paragraphs
  const mark = shadowMark(shadow)
  const cast = (node: NodeJson): NodeJson => {
    const { type, marks = [] } = node
    const isSolid =
      type === 'text' && !marks.some(({ _ }) => _ === 'text_gradient' || _ === 'text_shadow')
    return isSolid ? { ...node, marks: [...marks, mark] } : node
  }
  return paragraphs.map(one => (one.content ? { ...one, content: one.content.map(cast) } : one))
}
