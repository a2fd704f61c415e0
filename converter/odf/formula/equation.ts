import { makeElement } from '../../xml/make-element.ts'
import { elements, ownText, type XmlElement } from '../../xml/xml-element.ts'

/** Deeper ones come from damaged files. */
const deepest = 50

/** What each part of a formula becomes, by the order of its children. */
const structures: ReadonlyMap<string, readonly [name: string, ...parts: string[]]> = new Map([
  ['math:mfrac', ['m:f', 'm:num', 'm:den']],
  ['math:mroot', ['m:rad', 'm:e', 'm:deg']],
  ['math:msup', ['m:sSup', 'm:e', 'm:sup']],
  ['math:msub', ['m:sSub', 'm:e', 'm:sub']],
  ['math:msubsup', ['m:sSubSup', 'm:e', 'm:sub', 'm:sup']],
  ['math:munderover', ['m:sSubSup', 'm:e', 'm:sub', 'm:sup']],
  ['math:munder', ['m:limLow', 'm:e', 'm:lim']],
  ['math:mover', ['m:limUpp', 'm:e', 'm:lim']],
])

/** Writes a formula (`math:math`) as modern documents have them (`m:oMath`). */
export function makeEquation(formula: XmlElement): XmlElement {
  return makeElement('m:oMath', {}, writeAll(formula, 0))
}

function writeAll(parent: XmlElement, depth: number): XmlElement[] {
  return elements(parent).flatMap(child => write(child, depth + 1))
}

function write(element: XmlElement, depth: number): XmlElement[] {
  if (depth > deepest) return []
  const { name, attributes } = element
  const structure = structures.get(name)
  if (structure) {
    const [whole, ...parts] = structure
    const children = elements(element)
    return [
      makeElement(
        whole,
        {},
        parts.map((part, at) =>
          makeElement(part, {}, children[at] ? write(children[at], depth + 1) : []),
        ),
      ),
    ]
  }
  const inner = (part: string) => makeElement(part, {}, writeAll(element, depth))
  switch (name) {
    case 'math:mi':
    case 'math:mn':
    case 'math:mo':
      return [makeElement('m:r', {}, [makeElement('m:t', {}, [ownText(element).trim()])])]
    case 'math:mtext': {
      const ordinary = makeElement('m:rPr', {}, [makeElement('m:nor')])
      return [makeElement('m:r', {}, [ordinary, makeElement('m:t', {}, [ownText(element)])])]
    }
    case 'math:msqrt':
      return [makeElement('m:rad', {}, [inner('m:e')])]
    case 'math:mfenced': {
      const sign = (part: string, text = '') => makeElement(part, { 'm:val': text })
      const signs = [
        sign('m:begChr', attributes.open ?? '('),
        sign('m:endChr', attributes.close ?? ')'),
      ]
      return [makeElement('m:d', {}, [makeElement('m:dPr', {}, signs), inner('m:e')])]
    }
    case 'math:mtable':
      return [makeElement('m:m', {}, writeAll(element, depth))]
    case 'math:mtr':
      return [inner('m:mr')]
    case 'math:mtd':
      return [inner('m:e')]
    // The same formula as its author typed it.
    case 'math:annotation':
    case 'math:mphantom':
      return []
    default:
      return writeAll(element, depth)
  }
}
