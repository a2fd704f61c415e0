import { escapeXml } from '#common/markup/escape-xml.ts'
import { scriptSize } from '#common/text/engine-measures.ts'
import { canvasMeasures } from '#common/text/measuring/canvas-measures.ts'
import { toCanvasTextStyle } from '#common/text/measuring/canvas-text-style.ts'
import { findSpacing, isTitle } from '#common/text/measuring/text-spacing.ts'
import type { NodeJson } from '../../document-json.ts'
import { itemsOf } from '../../measuring/inline-items.ts'
import { engineLook } from '../../measuring/usual-look.ts'
import { round } from '../../round.ts'
import { directionOf } from '../../text-order.ts'
import { drawEquation, drawReading } from './draw-equation.ts'
import { lineStyles, ownLineStyles } from './line-styles.ts'
import { markStyles } from './mark-styles.ts'

/** The paragraphs of a text as markup for a drawing, in which the browser sets them. */
export function drawParagraphs(paragraphs: readonly NodeJson[]): string {
  return paragraphs.map(drawParagraph).join('')
}

/** Like `drawParagraphs`, in lines that are never broken. The container has to be a flex box with a column of items. */
export function drawLongLines(paragraphs: readonly NodeJson[]): string {
  return paragraphs
    .map((paragraph, index) => {
      const side = { right: 'flex-end', center: 'center' }[String(paragraph.attrs?.textAlign)]
      const style = `flex:none;inline-size:max-content;align-self:${side ?? 'flex-start'}`
      return `<div style="${style}">${drawParagraph(paragraph, index, paragraphs)}</div>`
    })
    .join('')
}

function drawParagraph(
  { attrs, content = [] }: NodeJson,
  index: number,
  { length }: readonly NodeJson[],
): string {
  // In columns, the right end of a line is its lower one: "end" means both.
  const align = attrs?.textAlign === 'right' ? 'end' : attrs?.textAlign
  const above = index > 0 ? px(attrs?.paddingTop) : 0
  const below = index < length - 1 ? px(attrs?.paddingBottom) : 0
  const style = `margin:0;padding-block:${above}px ${below}px${align ? `;text-align:${align}` : ''};white-space:pre-wrap${lineStyles(attrs, content)}${indentStyles(attrs)}`
  const hang = attrs?.listId === undefined ? px(attrs?.indentLeft) - px(attrs?.indentFirst) : 0
  const text = drawHanging(content, hang, ownLineStyles(attrs)) || '<br/>'
  // On the paragraph itself, `dir` would also swap its indents and its alignment.
  const inOrder = attrs?.direction === 'rtl' ? `<span dir="rtl">${text}</span>` : text
  return `<p style="${style}">${inOrder}</p>`
}

/**
 * What stands before the first tab of a hanging paragraph is its marker: the text behind it begins at `hang` px. `lineStyle`
 * is what `ownLineStyles` gives.
 */
function drawHanging(content: readonly NodeJson[], hang: number, lineStyle: string): string {
  const tab = hang > 0 ? content.findIndex(({ type }) => type === 'tab') : -1
  const isInTitle = isTitle(content.map(({ text = '' }) => text).join(''))
  const drawRuns = (runs: readonly NodeJson[]) =>
    runs.map((run, at) => {
      const [before, own, after] = [runs[at - 1], run, runs[at + 1]].map(directionOf)
      const start = own && own !== before ? `<span dir="${own}">` : ''
      return `${start}${drawRun(run, lineStyle, isInTitle)}${own && own !== after ? '</span>' : ''}`
    })
  const text = drawRuns(content.slice(tab + 1)).join('')
  if (tab < 0) return text
  const style = `display:inline-block;min-inline-size:${round(hang)}px;text-indent:0`
  return `<span style="${style}">${drawRuns(content.slice(0, tab)).join('')}</span>${text}`
}

/** As `lineStyles`, behind other styles. Paragraphs of lists have room for numbers, which aren't drawn. */
function indentStyles(attrs: NodeJson['attrs']): string {
  if (!attrs || attrs.listId !== undefined) return ''
  const start = px(attrs.indentLeft)
  const first = px(attrs.indentFirst) - start
  return `;padding-inline:${start}px ${px(attrs.indentRight)}px;text-indent:${round(first)}px`
}

const px = (length: unknown) => (typeof length === 'number' ? length : 0)

function drawRun(node: NodeJson, lineStyle: string, isInTitle: boolean): string {
  const { type, text, marks = [] } = node
  if (type === 'hard_break') return '<br/>'
  if (type === 'equation') return drawReading(node) ?? drawEquation(node)
  // A tab, or whatever else stands in a line, is as wide as an East Asian letter here.
  const letters = type === 'text' ? escapeXml(text ?? '') : '\u3000'
  const shift = marks.map(({ _ }) => shifts.get(_)).find(Boolean)
  const shown = shift
    ? `<span style="font-size:${100 * scriptSize}%;vertical-align:${shift}">${letters}</span>`
    : letters
  const fit = fitLetters(node, isInTitle)
  const fitted = fit ? `<span style="${fit}">${shown}</span>` : shown
  return `<span style="${lineStyle}${markStyles(marks)}">${fitted}</span>`
}

/** Styles that make a run as wide as it was measured for its missing font. */
function fitLetters(node: NodeJson, isInTitle: boolean): string {
  const [{ item } = {}, ...others] = itemsOf({ type: 'paragraph', content: [node] }, engineLook)
  if (item?.type !== 'text' || others.some(other => other.item.type === 'text')) return ''
  const ruler = canvasMeasures.getRuler()
  if (!ruler) return ''
  ruler.setStyle(toCanvasTextStyle(item.style))
  const spacing = findSpacing(ruler, item.text, isInTitle)
  if (!spacing) return ''
  const size = spacing.size ? `font-size:${spacing.size}em;` : ''
  return `${size}letter-spacing:${round(spacing.letters)}px;word-spacing:${round(spacing.words)}px`
}

const shifts: ReadonlyMap<string, string> = new Map([
  ['superscript', 'super'],
  ['subscript', 'sub'],
])
