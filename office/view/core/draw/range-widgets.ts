/** Where the element of a marked range stands, seen from the text that it belongs to. */
type Side = 'before' | 'after'

const sideAttr = 'data-orli-beside'

/** Puts the widget in an element that nobody types into, and that readers of the page's elements pass over. */
export function wrapWidget(widget: Element, side: Side): Element {
  const span = widget.ownerDocument.createElement('span')
  span.setAttribute('contenteditable', 'false')
  span.setAttribute('pm-ignore', 'true')
  span.setAttribute(sideAttr, side)
  span.append(widget)
  return span
}

/** In their order on the page. */
export function widgetsBeside(text: Element, side: Side): readonly Element[] {
  const found: Element[] = []
  const next = (from: Element) =>
    side === 'before' ? from.previousElementSibling : from.nextElementSibling
  for (let at = next(text); at?.getAttribute(sideAttr) === side; at = next(at)) found.push(at)
  return side === 'before' ? found.reverse() : found
}
