/** Keywords that every CSS property takes; none of them names a font. */
export const CSS_WIDE_KEYWORDS: readonly string[] = [
  'inherit',
  'initial',
  'unset',
  'revert',
  'revert-layer',
]

const borderStyles = ['none', 'solid', 'dotted', 'dashed']

/** For lines that are pasted or come from old documents: all but the simplest ones become solid. */
export function normalizeBorderStyle(style: string | null | undefined): string | null {
  if (!style) return null
  return borderStyles.includes(style) ? style : 'solid'
}

export function setInlineStyle(
  element: ElementCSSInlineStyle,
  style: Readonly<Record<string, unknown>>,
): void {
  for (const [name, value] of Object.entries(style)) {
    // Custom properties are no members of a style.
    if (name.startsWith('--')) element.style.setProperty(name, String(value))
    else Reflect.set(element.style, name, value)
  }
}
