import { parseCssLength } from '#common/css-units.ts'

/** Rounds to whole px, but never to 0: a border of half a pixel is still to be seen. Undefined for what isn't a number. */
export function toWholePixels(value: unknown): number | undefined {
  if (typeof value !== 'number' || !Number.isFinite(value)) return undefined
  if (value <= 0) return 0
  return value <= 1 ? 1 : Math.round(value)
}

export function parseHtmlLength(text: string): number | undefined {
  return toWholePixels(parseCssLength(text, 'px'))
}

/** px, from the element's style or else its attribute, where a bare number counts pixels. */
export function htmlLength(dom: Element, name: 'width' | 'height'): number | undefined {
  const styled = 'style' in dom ? (dom as HTMLElement).style[name] : ''
  if (styled) return parseHtmlLength(styled)
  const text = dom.getAttribute(name)?.trim() ?? ''
  return parseHtmlLength(/^[\d.]+$/.test(text) ? `${text}px` : text)
}

/** How many rows or columns an element says to cover, at least one. */
export function htmlSpan(dom: Element, name: 'span' | 'rowspan' | 'colspan'): number {
  const span = Number.parseInt(dom.getAttribute(name) ?? '', 10)
  return span > 0 ? span : 1
}
