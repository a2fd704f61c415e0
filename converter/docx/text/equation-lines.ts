import { twipsFromPx } from '../../drawing/units.ts'
import { stretchedEnd } from '../../own-attributes.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, isElement, type XmlElement } from '../../xml/xml-element.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'

type Child = XmlElement['children'][number]

const isEquation = ({ name }: XmlElement) => name === 'm:oMathPara'

/**
 * An equation that has lines to itself is aligned by itself, whatever lines stand above or below it in its paragraph. As a
 * paragraph has but one alignment for the engine, this gives one for the equation and for the text on each side of it.
 * `lookOf` tells all that holds for a paragraph with such properties, and `stretchesBreaks` whether its lines are justified
 * above a break, too.
 */
export function partAtEquations(
  paragraph: XmlElement,
  lookOf: (properties: XmlElement | undefined) => ParagraphProperties,
  stretchesBreaks: boolean,
): readonly XmlElement[] {
  if (!childElement(paragraph, 'm:oMathPara')) return [paragraph]
  const properties = childElement(paragraph, 'w:pPr')
  const parts = partContent(elements(paragraph).filter(child => child !== properties))
  const equations = parts.filter(part => part.some(isEquation))
  const areAlone = equations.every(part => part.filter(isShown).every(isEquation))
  if (!areAlone || equations.length === parts.length) return [paragraph]
  const look = lookOf(properties)
  // Its borders go around a first line that hangs out, which only one of the parts has.
  if (look.borders && look.firstLine && look.firstLine < 0) return [paragraph]
  return parts.map((part, index) => {
    const own = partProperties(properties, look, index, parts.length)
    if (stretchesBreaks && index < parts.length - 1) set(own, 'w:jc', { [stretchedEnd]: 1 })
    return { ...paragraph, children: [makeElement('w:pPr', {}, [...own.values()]), ...part] }
  })
}

/** The content of a paragraph, parted where a line ends above or below an equation. That break is left out. */
function partContent(content: readonly XmlElement[]): XmlElement[][] {
  const parts: XmlElement[][] = [[]]
  /** where in the last part the last thing stands that is seen */
  let at = -1
  for (const element of content) {
    const part = parts.at(-1)!
    const above = part[at]
    const isSeen = isShown(element)
    const isBorder = above && isSeen && (isEquation(above) || isEquation(element))
    const ended = isBorder && withoutBreak(above, 'last')
    const begun = isBorder && !ended ? withoutBreak(element, 'first') : undefined
    if (ended) part[at] = ended
    if (ended || begun) parts.push([begun ?? element])
    else part.push(element)
    if (isSeen) at = parts.at(-1)!.length - 1
  }
  return parts
}

/** What stands in no line */
const unseen: ReadonlySet<string> = new Set([
  'w:rPr',
  'm:rPr',
  'm:oMathParaPr',
  'w:bookmarkStart',
  'w:bookmarkEnd',
  'w:commentRangeStart',
  'w:commentRangeEnd',
  'w:proofErr',
  'w:lastRenderedPageBreak',
])

const isContent = (child: Child): boolean => !isElement(child) || !unseen.has(child.name)

const isShown = (element: XmlElement): boolean =>
  isContent(element) && (element.name !== 'w:r' || element.children.some(isContent))

/** in which a line may end */
const wrappers: ReadonlySet<string> = new Set(['w:r', 'w:ins', 'm:oMathPara', 'm:oMath', 'm:r'])

/** The element without the line's end that is the first or last thing in it; undefined where there is none. */
function withoutBreak(element: XmlElement, side: 'first' | 'last'): XmlElement | undefined {
  const { name, children } = element
  if (!wrappers.has(name)) return undefined
  const at = side === 'first' ? children.findIndex(isContent) : children.findLastIndex(isContent)
  const child = children[at]
  if (child === undefined || !isElement(child)) return undefined
  const isLineEnd = child.name === 'w:br' && Object.keys(child.attributes).length === 0
  const rest = isLineEnd ? undefined : withoutBreak(child, side)
  return isLineEnd || rest
    ? { ...element, children: children.toSpliced(at, 1, ...(rest ? [rest] : [])) }
    : undefined
}

type Properties = Map<string, XmlElement>

const set = (own: Properties, name: string, attributes: Parameters<typeof makeElement>[1]) =>
  own.set(name, makeElement(name, { ...own.get(name)?.attributes, ...attributes }))

/** Only the first part has the paragraph's number and the space above it, and only the last one the space below. */
function partProperties(
  properties: XmlElement | undefined,
  { start = 0, keepLines, widowControl }: ParagraphProperties,
  index: number,
  count: number,
): Properties {
  const [hasAbove, hasBelow] = [index > 0, index < count - 1]
  const own: Properties = new Map(
    (properties ? elements(properties) : []).map(property => [property.name, property]),
  )
  const noSpace = (side: string) => ({
    [`w:${side}`]: 0,
    [`w:${side}Lines`]: 0,
    [`w:${side}Autospacing`]: 0,
  })
  set(own, 'w:spacing', { ...(hasAbove && noSpace('before')), ...(hasBelow && noSpace('after')) })
  // One of two parts is an equation, whose line would be alone.
  const isKept = keepLines || (widowControl !== false && count === 2)
  if (hasBelow && isKept) set(own, 'w:keepNext', { 'w:val': 1 })
  if (hasAbove) {
    own.set('w:numPr', makeElement('w:numPr', {}, [makeElement('w:numId', { 'w:val': 0 })]))
    own.set('w:pageBreakBefore', makeElement('w:pageBreakBefore', { 'w:val': 0 }))
    set(own, 'w:ind', {
      'w:start': undefined,
      'w:left': Math.round(twipsFromPx(start)),
      'w:hanging': undefined,
      'w:hangingChars': undefined,
      'w:firstLine': 0,
      'w:firstLineChars': 0,
    })
  }
  return own
}
