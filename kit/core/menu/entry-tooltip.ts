import { html2Text } from '../dom/markup.ts'
import type { TooltipValue } from '../tooltip/tooltip-options.ts'

interface EntryText {
  readonly title?: string
  readonly desc?: string
  /** The title is markup. */
  readonly useHtml: boolean
}

/**
 * The tooltip of a menu entry: what is cut off in the menu, unless the entry's user wants another.
 * None where the title has been replaced by something that may be no text.
 */
export function entryTooltip(
  wanted: TooltipValue | boolean | undefined,
  { title = '', desc, useHtml }: EntryText,
  titleElement: () => HTMLElement | undefined,
  hasTitle: boolean,
): TooltipValue {
  if (!hasTitle || wanted === false) return false
  if (typeof wanted === 'string') return { content: wanted }
  const text = useHtml ? html2Text(title) : title
  return {
    content: desc ? `${text} ${desc}` : text,
    overflowOnly: titleElement,
    ...(typeof wanted === 'object' && wanted),
  }
}
