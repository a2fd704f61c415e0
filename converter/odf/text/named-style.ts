import type { OdfStyles } from '../odf-styles.ts'

/** Whether a program made the style and numbered it, as "P12". */
export const isUnnamedStyle = (style: string | undefined) => /^M?P\d+$/.test(style ?? '')

/** The style that the author chose. What they changed besides is in a numbered one that is made from it. */
export function namedStyle(style: string | undefined, styles: OdfStyles): string | undefined {
  if (!isUnnamedStyle(style)) return style
  return styles.find('paragraph', style)?.attributes['style:parent-style-name'] ?? style
}
