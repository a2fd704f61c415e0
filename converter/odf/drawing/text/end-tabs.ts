import { childElement, ownText, type XmlElement } from '../../../xml/xml-element.ts'

/**
 * Whether lines begin at the side where their text begins, so that nothing behind the last word moves the others.
 * `look` is `a:pPr`.
 */
export function beginsAtSide(look: XmlElement): boolean {
  const { algn, rtl } = look.attributes
  return algn === 'just' || algn === (rtl === '1' ? 'r' : 'l')
}

/** Nobody sees tabs behind the last word, but they would begin a new line where that ends at the side. */
export function withoutLastTabs(runs: XmlElement[]): XmlElement[] {
  const last = runs.findLastIndex(run => !isBlankTab(run))
  return last < 0 ? runs : runs.slice(0, last + 1)
}

function isBlankTab(run: XmlElement): boolean {
  const text = childElement(run, 'a:t')
  const isTab = text !== undefined && ownText(text) === '\t'
  return isTab && childElement(run, 'a:rPr')?.attributes.u === 'none'
}
