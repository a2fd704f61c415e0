import type { ColorSource } from '../../drawing/color/read-color.ts'
import type { Shadow } from '../../drawing/figure.ts'
import { readShadow } from '../../drawing/read-shadow.ts'
import { readInteger } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'

/** What the first letters of a text throw. `body` has all styles that hold for it, the nearest first. */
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
