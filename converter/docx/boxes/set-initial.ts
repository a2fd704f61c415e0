import { pxFromPt } from '#common/css-units.ts'
import { twipsFromPx } from '../../drawing/units.ts'
import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import { baselineBelowMiddle } from '../../fonts/line-box.ts'
import { makeElement } from '../../xml/make-element.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import { childElement, elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { spacedLine } from '../lines/spaced-line.ts'

/** Word processors put this share of a line above its baseline where the file gives its exact height. */
const shareAbove = 0.8

/** How far letters reach below their baseline, in terms of their size */
const tailShare = 0.25

export interface SetInitial {
  readonly paragraph: XmlElement
  /** px that its line is higher than in the file */
  readonly growth: number
  /** px that this line begins above the others, so that it has room for the tail of a "Q" */
  readonly rise: number
}

/**
 * Has the letters of a drop cap stand on the last of its lines. In files, its own line is as high as these, and `w:position`
 * lowers the letters in it. Here they aren't lowered: the line gets the height at which they stand in the same place.
 */
export function setInitial(paragraph: XmlElement, source: DocxSource): SetInitial {
  const { styleId, line } = source.paragraphs.propertiesOf(childElement(paragraph, 'w:pPr'))
  const first = elements(paragraph).find(run => childElement(run, 'w:t'))
  if (line?.rule !== 'exact' || !first) return { paragraph, growth: 0, rise: 0 }
  const style = source.paragraphs.textStyleOf(styleId)
  const { latin, eastAsian, raise } = source.runs.of(style, childElement(first, 'w:rPr'))
  const isEastAsian = eastAsianLetters.test(ownText(childElement(first, 'w:t')!))
  const font = isEastAsian ? eastAsian : latin
  const stored = spacedLine(font.lineHeight, line)
  const baseline = shareAbove * stored - raise
  const belowMiddle = baselineBelowMiddle(font)
  const middle = Math.max(0, baseline - belowMiddle)
  // Letters stand in the middle of lines that are lower than their own, and at the foot of higher ones.
  const exact = Math.min(2 * middle, middle + font.lineHeight / 2)
  const withTail = 2 * (belowMiddle + tailShare * pxFromPt(font.size))
  const height = Math.max(exact, Math.min(withTail, font.lineHeight))
  const spacing = makeElement('w:spacing', {
    'w:line': Math.round(twipsFromPx(height)),
    'w:lineRule': 'exact',
  })
  const lowered = replaceChildren(paragraph, child => {
    if (child.name === 'w:pPr') return withChild(child, spacing)
    return child.name === 'w:r' ? replaceChildren(child, unraised) : child
  })
  return { paragraph: lowered, growth: height - stored, rise: (height - exact) / 2 }
}

const unraised = (child: XmlElement): XmlElement =>
  child.name === 'w:rPr' ? withChild(child, makeElement('w:position', { 'w:val': 0 })) : child

/** The last of several that say the same counts. */
const withChild = (element: XmlElement, child: XmlElement): XmlElement => ({
  ...element,
  children: [...element.children, child],
})
