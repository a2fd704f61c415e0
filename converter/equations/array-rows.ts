import { childrenNamed, elements, ownText, type XmlElement } from '../xml/xml-element.ts'
import { hasOn } from './equation-pieces.ts'

export interface ArrayRow {
  /** cut at the signs ("&") by which the rows line up */
  readonly cells: readonly XmlElement[]
  /** what stands at the end of the line */
  readonly number?: XmlElement
}

/**
 * The rows of an array (`m:eqArr`). Those of one that is as wide as its line have their number after a "#". In others a row
 * may end with the sign, which nobody sees.
 */
export function arrayRows(array: XmlElement): ArrayRow[] {
  const isNumbered = hasOn(array, 'm:maxDist')
  return childrenNamed(array, 'm:e').map(row => {
    const last = elements(row).at(-1)
    const cells: XmlElement[][] = [[]]
    let number: XmlElement[] | undefined
    for (const child of elements(row)) {
      const [written, ...others] = child.name === 'm:r' ? childrenNamed(child, 'm:t') : []
      if (!written || others.length > 0 || number) {
        const place = number ?? cells.at(-1)!
        place.push(child)
        continue
      }
      const text = ownText(written)
      const end = isNumbered || (child === last && /^[^#]*#$/.test(text)) ? text.indexOf('#') : -1
      const formula = end < 0 ? text : text.slice(0, end)
      formula.split('&').forEach((part, index) => {
        if (index > 0) cells.push([])
        if (part !== '') cells.at(-1)!.push(withText(child, part))
      })
      if (end >= 0 && isNumbered)
        number = end + 1 < text.length ? [withText(child, text.slice(end + 1))] : []
    }
    return {
      cells: cells.map(children => ({ ...row, children })),
      ...(number && { number: { ...row, children: number } }),
    }
  })
}

function withText(run: XmlElement, text: string): XmlElement {
  const children = elements(run).map(child => {
    return child.name === 'm:t' ? { ...child, children: [text] } : child
  })
  return { ...run, children }
}
