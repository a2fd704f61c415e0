import { html2Text } from '../dom/markup.ts'
import type { TooltipValue } from '../tooltip/tooltip-options.ts'

interface EntryText {
  readonly title?: string
  readonly desc?: string
  /** The title is markup. */
  readonly useHtml: boolean
}

/**
 * The tooltip of a menu entry: its full text where the menu cuts it off, unless the app wants another.
 * There is none where a slot has taken the title's place, which may hold no text.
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
