import { isElementNode } from './node-kinds.ts'

/** Nothing for sheets from other sites, whose rules the browser doesn't let scripts read. */
export function readRules(sheet: CSSStyleSheet): CSSRule[] {
  try {
    return [...sheet.cssRules]
  } catch (error) {
    console.warn(`The rules of ${sheet.href ?? 'a style sheet'} can't be read.`, error)
    return []
  }
}

/** Puts the rule's declarations before the inline style of every element that it matches. */
export function applyCssStyleRule(
  root: Document | Element | DocumentFragment,
  rule: CSSStyleRule,
): void {
  for (const element of findMatches(root, rule.selectorText)) {
    const own = element.getAttribute('style')
    element.setAttribute('style', own ? `${rule.style.cssText} ${own}` : rule.style.cssText)
  }
}

function findMatches(root: Document | Element | DocumentFragment, selector: string): Element[] {
  try {
    const matches = [...root.querySelectorAll(selector)]
    return isElementNode(root) && root.matches(selector) ? [root, ...matches] : matches
  } catch {
    // A selector that only the sheet's own browser engine knows styles nothing here.
    return []
  }
}

/** From the last rule to the first, so that the declarations end in the order of the sheet. */
export function applyAllCssStyleRules(
  root: Document | Element | DocumentFragment,
  sheet: CSSStyleSheet,
): void {
  for (const rule of readRules(sheet).reverse()) {
    if (rule.type === CSSRule.STYLE_RULE) applyCssStyleRule(root, rule as CSSStyleRule)
  }
}
