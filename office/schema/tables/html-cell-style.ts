/*
 * Turns the inline style of a cell's element into cell attributes, leaving out whatever the style
 * doesn't tell. Border names come from the shared list of sides, so each value lands under the
 * attribute that the cell's spec uses.
 */
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { normalizeColor } from '#office/model/dom/color.ts'
import { normalizeBorderStyle } from '#office/model/dom/css-values.ts'
import { borderAttrNames } from './cell-borders.ts'
import { parseHtmlLength } from './html-lengths.ts'

export const verticalAligns = ['top', 'middle', 'bottom']

/** The attributes of a cell that its element's style tells. */
export function parseCellStyle(style: CSSStyleDeclaration): AttrValues {
  const borders = borderAttrNames.flatMap(names => {
    const read = (property: string) => style.getPropertyValue(`border-${names.side}-${property}`)
    return [
      [names.width, parseHtmlLength(read('width'))],
      [names.style, normalizeBorderStyle(read('style'))],
      [names.color, normalizeColor(read('color'))],
    ]
  })
  const values = [
    ['verticalAlign', parseVerticalAlign(style.verticalAlign)],
    ['backgroundColor', normalizeColor(style.backgroundColor)],
    ...borders,
  ]
  // Only null and undefined are dropped: a border width of 0 must stay, or the default border
  // would return.
  return Object.fromEntries(values.filter(([, value]) => value != null))
}

/**
 * Other alignments, such as `baseline`, become `top`; an empty one stays unset.
 */
export function parseVerticalAlign(align: string): string | undefined {
  if (!align) return undefined
  return verticalAligns.includes(align) ? align : 'top'
}
