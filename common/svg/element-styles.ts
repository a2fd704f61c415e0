import type { SvgElement } from './svg-element.ts'

/**
 * Ids that a property names, whether as an attribute or in a style: either may hold. All are plain words, as
 * `resolveSvg` has named them anew.
 */
export function idsIn({ attributes, style }: SvgElement, property: string): string[] {
  const [one, other] = [attributes.get(property), style.get(property)]
  if (!one?.includes('url(') && !other?.includes('url(')) return []
  return Array.from(`${one} ${other}`.matchAll(/url\(#(\w+)\)/g), ([, id]) => id!)
}

/** A style counts more than an attribute. */
export function styleOf({ attributes, style }: SvgElement, property: string): string | undefined {
  return style.get(property) ?? attributes.get(property)
}

/** Whether an element is drawn for itself before it is laid over the others. */
export function isLayer(element: SvgElement): boolean {
  const { name, style, children } = element
  const isGroup = children.length > 0 || name === 'use'
  const isFaint = isGroup && Number(styleOf(element, 'opacity') ?? 1) !== 1
  return isFaint || style.has('mix-blend-mode') || style.has('isolation')
}

export function hasStyle({ attributes, style }: SvgElement, property: string): boolean {
  return attributes.has(property) || style.has(property)
}
