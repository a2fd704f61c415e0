import { pxOf } from '#common/css-units.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'

/** Adds what the element's style says of the named lengths to the attributes, in px. */
export function addLengths(
  attrs: AttrValues,
  dom: Element,
  properties: Readonly<Record<string, readonly string[]>>,
): AttrValues {
  if (!('style' in dom)) return attrs
  const { style } = dom as HTMLElement
  const sums = Object.entries(properties)
    .filter(([, names]) => names.some(name => style.getPropertyValue(name)))
    .map(([attr, names]) => {
      const lengths = names.map(name => pxOf(style.getPropertyValue(name)))
      return [attr, lengths.reduce((sum, length) => sum + length, Number(attrs[attr] ?? 0))]
    })
  return { ...attrs, ...Object.fromEntries(sums) }
}
