import { childrenNamed, elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { hasOn } from './equation-pieces.ts'

/** Between an equation and its number, which would stand at the margin. */
const beforeNumber = '\u2003\u2003'

/** The rows of an array (`m:eqArr`), each cut at the signs ("&") by which they line up. */
export function arrayRows(array: XmlElement): XmlElement[][] {
  const isNumbered = hasOn(array, 'm:maxDist')
  return childrenNamed(array, 'm:e').map(row => {
    const cells: XmlElement[][] = [[]]
    for (const child of elements(row)) {
      const [written, ...others] = child.name === 'm:r' ? childrenNamed(child, 'm:t') : []
      if (!written || others.length > 0) {
        cells.at(-1)!.push(child)
        continue
      }
      const text = isNumbered ? ownText(written).replaceAll('#', beforeNumber) : ownText(written)
      text.split('&').forEach((part, index) => {
        if (index > 0) cells.push([])
        if (part !== '') cells.at(-1)!.push(withText(child, part))
      })
    }
    return cells.map(children => ({ ...row, children }))
  })
}

function withText(run: XmlElement, text: string): XmlElement {
  const children = elements(run).map(child => {
    return child.name === 'm:t' ? { ...child, children: [text] } : child
  })
  return { ...run, children }
}
