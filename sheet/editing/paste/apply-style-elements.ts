interface AddedStyles {
  tag: string
  class: string
}

/**
 * Writes the rules of pasted style sheets into the elements that they are for: classes win over tags, and
 * an element's own styles over both.
 */
export function applyStyleElements(root: HTMLElement): void {
  const added = new Map<Element, AddedStyles>()
  for (const sheet of root.querySelectorAll('style')) {
    // In this element a spreadsheet program on the web only styles its own grey grid.
    if (sheet.closest('google-sheets-html-origin')) continue
    try {
      collectRules(sheet, added)
    } catch (error) {
      console.warn('A pasted style sheet is left out.', error)
    }
  }
  for (const [element, styles] of added) {
    const own = element.getAttribute('style') ?? ''
    element.setAttribute('style', `${styles.tag} ${styles.class} ${own}`)
  }
}

function collectRules(sheet: HTMLStyleElement, added: Map<Element, AddedStyles>): void {
  // Belongs to no page, so nothing that it names is loaded.
  const parsed = new CSSStyleSheet()
  parsed.replaceSync(sheet.textContent ?? '')
  for (const rule of parsed.cssRules) {
    // A line break has no look.
    if (!(rule instanceof CSSStyleRule) || rule.selectorText === 'br') continue
    // A border for all cells is the grid of the program that they come from. Cells with lines of their own say so.
    if (rule.selectorText === 'td') rule.style.removeProperty('border')
    const kind = rule.selectorText.includes('.') ? 'class' : 'tag'
    for (const element of sheet.parentNode?.querySelectorAll(rule.selectorText) ?? []) {
      const styles = added.get(element) ?? { tag: '', class: '' }
      styles[kind] += ` ${rule.style.cssText}`
      added.set(element, styles)
    }
  }
}
