import { childrenNamed, elements, ownText, type XmlElement } from '../xml/xml-element.ts'
import { hasOn } from './part-properties.ts'

export interface ArrayRow {
  /** cut at the signs ("&") by which the rows line up */
  readonly cells: readonly XmlElement[]
  /** what stands at the end of the line */
  readonly number?: XmlElement
}

/**
 * The rows of an array (`m:eqArr`). In an array that is as wide as its line, a number may follow each formula after a "#".
 * In others, a row may end with a "#", which isn't shown.
 */
export function arrayRows(array: XmlElement): ArrayRow[] {
  const isNumbered = hasOn(array, 'm:maxDist')
  return childrenNamed(array, 'm:e').map(row => splitRow(row, isNumbered))
}

function splitRow(row: XmlElement, isNumbered: boolean): ArrayRow {
  const last = elements(row).at(-1)
  const cells: XmlElement[][] = [[]]
  let number: XmlElement[] | undefined
  for (const child of elements(row)) {
    const text = number ? undefined : textOfRun(child)
    if (text === undefined) {
      const place = number ?? cells.at(-1)!
      place.push(child)
      continue
    }
    const hasEnd = isNumbered || (child === last && /^[^#]*#$/.test(text))
    const end = hasEnd ? text.indexOf('#') : -1
    const formula = end < 0 ? text : text.slice(0, end)
    formula.split('&').forEach((part, index) => {
      if (index > 0) cells.push([])
      if (part !== '') cells.at(-1)!.push(withText(child, part))
    })
    const rest = text.slice(end + 1)
    if (end >= 0 && isNumbered) number = rest === '' ? [] : [withText(child, rest)]
  }
  return {
    cells: cells.map(children => ({ ...row, children })),
    ...(number && { number: { ...row, children: number } }),
  }
}

/** Undefined for what isn't a run with a single text. */
function textOfRun(element: XmlElement): string | undefined {
  const [written, ...others] = element.name === 'm:r' ? childrenNamed(element, 'm:t') : []
  return written && others.length === 0 ? ownText(written) : undefined
}

function withText(run: XmlElement, text: string): XmlElement {
  const children = elements(run).map(child => {
    return child.name === 'm:t' ? { ...child, children: [text] } : child
  })
  return { ...run, children }
}
