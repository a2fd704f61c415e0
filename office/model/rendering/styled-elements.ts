import { BoundedCache } from '#common/bounded-cache.ts'
import { setInlineStyle } from '../dom/css-values.ts'

export type StyledElement = Element & ElementCSSInlineStyle

/** By CSS property. */
export type InlineStyle = Readonly<Record<string, unknown>>

/**
 * One element for each style that was drawn lately. A copy shares the style of its original, which takes a
 * tenth of the time of setting a dozen properties; a table has them on every cell.
 */
const originals = new WeakMap<Document, BoundedCache<string, StyledElement>>()

/** Bounds the memory for documents in which hardly two elements have the same style. */
const maxOriginals = 500
/** Styles with a longer key are rarely drawn twice. */
const maxKeyLength = 1000

/** An element with the style and nothing else. */
export function createStyledElement(
  document: Document,
  createElement: () => StyledElement,
  tag: string,
  style: InlineStyle,
): StyledElement {
  let key = tag
  for (const name of Object.keys(style)) key += `\0${name}\0${style[name]}`
  let cache = originals.get(document)
  if (!cache) {
    cache = new BoundedCache(maxOriginals)
    originals.set(document, cache)
  }
  const known = cache.get(key)
  if (known) return known.cloneNode(false) as StyledElement

  const element = createElement()
  setInlineStyle(element, style)
  if (key.length <= maxKeyLength) cache.set(key, element.cloneNode(false) as StyledElement)
  return element
}
