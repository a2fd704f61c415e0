/*
 * Which element an absolutely positioned element is placed in, worked out from computed styles: the
 * browser's own `offsetParent` knows nothing of transforms and other containing blocks.
 */

function getNodeName(x: unknown): string {
  return isNode(x) ? x.nodeName.toLowerCase() : '#document'
}

function isNode(x: unknown): x is Node {
  return x instanceof Node
}

export function isHTMLElement(x: unknown): x is HTMLElement {
  return x instanceof HTMLElement
}

function getDocumentElement(x: Node | Window): HTMLElement {
  const owner = isNode(x) ? x.ownerDocument : x.document
  return (owner ?? document).documentElement
}

function getParentNode(node: Node): Node {
  return node.parentNode ?? getDocumentElement(node)
}

function getWindow(el: Node): Window {
  return el.ownerDocument?.defaultView ?? window
}

/** By what the engine understands: the name "WebKit", by which common/browser.ts goes, is in Chrome's, too. */
function isWebKit(): boolean {
  return typeof CSS !== 'undefined' && CSS.supports('-webkit-backdrop-filter', 'none')
}

/** Whether what is taken out of the flow inside is placed in it. In WebKit, filters don't do that. */
export function isContainingBlock(x: Element | CSSStyleDeclaration): boolean {
  const style = x instanceof Element ? getComputedStyle(x) : x
  const isSet = (value: string | undefined, initial: string) => !!value && value !== initial
  return (
    isSet(style.transform, 'none') ||
    isSet(style.perspective, 'none') ||
    isSet(style.containerType, 'normal') ||
    (!isWebKit() && (isSet(style.backdropFilter, 'none') || isSet(style.filter, 'none'))) ||
    /transform|perspective|filter/.test(style.willChange ?? '') ||
    /paint|layout|strict|content/.test(style.contain ?? '')
  )
}

function isLastTraversableNode(node: unknown): boolean {
  return ['html', 'body', '#document'].includes(getNodeName(node))
}

export function getContainingBlock(el: Node): HTMLElement | undefined {
  let node = getParentNode(el)
  while (isHTMLElement(node) && !isLastTraversableNode(node)) {
    if (isContainingBlock(node)) return node
    node = getParentNode(node)
  }
  return undefined
}

function isPositioned(el: Element, position: string): boolean {
  return getComputedStyle(el).position === position
}

function isTableElement(el: Node): boolean {
  return ['table', 'td', 'th'].includes(getNodeName(el))
}

function getTrueOffsetParent(el: unknown): Element | undefined {
  if (!isHTMLElement(el) || isPositioned(el, 'fixed')) return undefined
  return el.offsetParent ?? undefined
}

export function getOffsetParent(el: HTMLElement): Element | Window {
  let parent = getTrueOffsetParent(el)
  // A table that is not positioned counts as an offset parent, but places nothing.
  while (parent && isTableElement(parent) && isPositioned(parent, 'static')) {
    parent = getTrueOffsetParent(parent)
  }
  if (
    parent &&
    isLastTraversableNode(parent) &&
    isPositioned(parent, 'static') &&
    !isContainingBlock(parent)
  ) {
    return getWindow(el)
  }
  return parent ?? getContainingBlock(el) ?? getWindow(el)
}
