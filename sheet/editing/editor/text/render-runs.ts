import { quoteFontName } from '#common/fonts/quote-font-name.ts'
import { toCssColor } from '../../../grid/clipboard/cell-css.ts'
import type { ConditionalStyle } from '../../../model/cells/cell-properties.ts'
import type { FontValues } from '../../../model/style/part-records.ts'
import type { TextRun, TextRunList } from './text-run-list.ts'

/**
 * Each property is set alone: fonts and colours come from files, and a text of several declarations could
 * smuggle in others.
 */
export function applyFont(
  { style }: HTMLElement,
  font: Partial<FontValues> | null,
  override: ConditionalStyle | null,
): void {
  // A conditional format adds to the look of letters, as in painted cells: it makes none plain again.
  const has = (flag: 'bold' | 'italic' | 'underline' | 'strike') => override?.[flag] || font?.[flag]
  const lines = [has('underline') && 'underline', has('strike') && 'line-through'].filter(Boolean)
  style.fontSize = font?.size ? `${font.size}pt` : ''
  style.fontFamily = font?.name ? quoteFontName(font.name) : ''
  style.fontWeight = has('bold') ? 'bold' : 'normal'
  style.fontStyle = has('italic') ? 'italic' : 'normal'
  style.color = toCssColor(override?.color) ?? toCssColor(font?.color) ?? ''
  style.textDecoration = lines.join(' ') || 'none'
}

/**
 * One span for each run, with its number. The line break at the end isn't part of the text: without it the
 * browser shows no empty last line.
 */
export function renderRuns(
  list: TextRunList,
  override: ConditionalStyle | null,
  showsFonts = true,
): DocumentFragment {
  const fragment = document.createDocumentFragment()
  for (const [index, run] of list.texts.entries()) {
    const span = document.createElement('span')
    span.dataset.run = String(index)
    if (run.className) span.className = run.className
    const font = showsFonts ? (run.style ?? list.defaultStyle) : null
    if (font) applyFont(span, font, override)
    appendLines(span, run)
    fragment.append(span)
  }
  fragment.append(document.createElement('br'))
  return fragment
}

function appendLines(span: HTMLElement, { text }: TextRun): void {
  for (const [at, line] of text.split('\n').entries()) {
    if (at > 0) span.append(document.createElement('br'))
    if (line) span.append(line)
  }
}
