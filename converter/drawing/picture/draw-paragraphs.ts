import { partition } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import { escapeXml } from '#common/markup/escape-xml.ts'
import { scriptSize, singleLineHeight, usualFont } from '#common/text/engine-measures.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import { canvasMeasures } from '#common/text/measuring/canvas-measures.ts'
import { toCanvasTextStyle } from '#common/text/measuring/canvas-text-style.ts'
import { findSpacing, isTitle } from '#common/text/measuring/text-spacing.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { namedFamily } from '../../fonts/named-family.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import { itemsOf } from '../../measuring/inline-items.ts'
import { engineLook } from '../../measuring/usual-look.ts'
import { equationOf, lineBoxOf } from '../../node-attrs.ts'
import { round } from '../../round.ts'
import { directionOf } from '../../text-order.ts'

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
  const style = `margin:0;padding-block:${above}px ${below}px;text-align:${align};white-space:pre-wrap${drawLines(attrs, content)}${drawIndents(attrs)}`
  const hang = attrs?.listId === undefined ? px(attrs?.indentLeft) - px(attrs?.indentFirst) : 0
  const text = drawHanging(content, hang, ownLines(attrs)) || '<br/>'
  // On the paragraph itself, `dir` would also swap its indents and its alignment.
  const inOrder = attrs?.direction === 'rtl' ? `<span dir="rtl">${text}</span>` : text
  return `<p style="${style}">${inOrder}</p>`
}

/**
 * What stands before the first tab of a hanging paragraph is its marker: the text behind it begins at `hang` px. `lineStyle`
 * is what `ownLines` gives.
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

/** Lines as the engine draws them: of a height of their own, or in terms of 1.2 times the font's size. */
function drawLines(attrs: NodeJson['attrs'], content: readonly NodeJson[]): string {
  const box = lineBoxOf({ attrs })
  if (box?.size) {
    const font = keepLow(content) || `;font-size:${box.size}pt`
    return `${font};line-height:${box.isLeast ? `${box.height}px` : shareOfLetters(box, box.size)}`
  }
  if (box) return `;line-height:${box.height}px`
  if (attrs?.lineHeight === undefined) return keepLow(content)
  const { marks = [] } = content.find(({ type }) => type === 'text') ?? {}
  const size = markedSize(marks)
  const font = size === undefined ? '' : `;font-size:${size}pt`
  // Letters smaller than the engine's usual ones make no line lower.
  const least = size === undefined ? 1 : Math.max(1, usualFont.size / size)
  return `${font};line-height:${round(singleLineHeight * Number(attrs.lineHeight) * least)}`
}

/** Styles for letters in lines with a least height, which only larger letters make higher. */
function ownLines(attrs: NodeJson['attrs']): string {
  const box = lineBoxOf({ attrs })
  return box?.size && box.isLeast ? `line-height:${shareOfLetters(box, box.size)};` : ''
}

const shareOfLetters = ({ height }: LineBox, size: number) => round(height / pxFromPt(size))

/**
 * Browsers make no line lower than one in the paragraph's own font. So the paragraph gets the font of its smallest letters,
 * and each line is as high as its own letters ask for.
 */
function keepLow(content: readonly NodeJson[]): string {
  const sized = content.flatMap(({ marks = [] }) => {
    const size = markedSize(marks)
    return size === undefined ? [] : { size, marks }
  })
  if (sized.length === 0) return ''
  const { size, marks } = sized.reduce((least, one) => (one.size < least.size ? one : least))
  const family = marks.find(({ _ }) => _ === 'font_family')
  return `;${family ? drawMark(family) : ''}font-size:${size}pt`
}

/** Paragraphs of lists have room for numbers, which aren't drawn. */
function drawIndents(attrs: NodeJson['attrs']): string {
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
  return `<span style="${lineStyle}${drawMarks(marks)}">${fitted}</span>`
}

/** Styles that make a run as wide as it was measured for its missing font. */
function fitLetters(node: NodeJson, isInTitle: boolean): string {
  const [{ item } = {}, ...others] = itemsOf({ type: 'paragraph', content: [node] }, engineLook)
  if (item?.type !== 'text' || others.some(other => other.item.type === 'text')) return ''
  const ruler = canvasMeasures.getRuler()!
  ruler.setStyle(toCanvasTextStyle(item.style))
  const spacing = findSpacing(ruler, item.text, isInTitle)
  if (!spacing) return ''
  const size = spacing.size ? `font-size:${spacing.size}em;` : ''
  return `${size}letter-spacing:${round(spacing.letters)}px;word-spacing:${round(spacing.words)}px`
}

/**
 * A word with its reading above it, for which browsers have a way in columns, too. It is stored as an equation whose text is
 * "word(reading)"; undefined for all others.
 */
function drawReading(node: NodeJson): string | undefined {
  const { text, texts } = equationOf(node)
  const [word, reading] = partition(texts, ({ y }) => y === 0)
  const lettersOf = (parts: typeof texts) => parts.map(part => part.text).join('')
  if (text !== `${lettersOf(word)}(${lettersOf(reading)})`) return undefined
  const [wordLook, readingLook] = [word, reading].map(parts => {
    const { size, marks = [] } = parts[0]!
    return `${drawMarks(marks as MarkJson[])}font-size:${size}px`
  })
  return `<ruby style="${wordLook}">${escapeXml(lettersOf(word))}<rt style="${readingLook}">${escapeXml(lettersOf(reading))}</rt></ruby>`
}

/** The equation as the engine draws it in its lines. */
function drawEquation(node: NodeJson): string {
  const { marks = [] } = node
  const { width, height, depth, lines, lineWidth, texts } = equationOf(node)
  const path = lines
    ? `<path d="${lines}" fill="none" stroke="currentColor" stroke-width="${lineWidth}"/>`
    : ''
  const letters = texts.map(({ text, x, y, size, marks = [] }) => {
    const style = `${drawMarks(marks as MarkJson[])}font-size:${size}px;white-space:pre`
    return `<text x="${x}" y="${y}" fill="currentColor" style="${style}">${escapeXml(text)}</text>`
  })
  const style = `overflow:visible;writing-mode:horizontal-tb;vertical-align:${-depth}px;${drawMarks(marks)}`
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height + depth}" style="${style}"><g transform="translate(0 ${height})">${path}${letters.join('')}</g></svg>`
}

const shifts: ReadonlyMap<string, string> = new Map([
  ['superscript', 'super'],
  ['subscript', 'sub'],
])

/** What CSS calls the lines at a text, which share one style: a second one would replace the first. */
const textLines: ReadonlyMap<string, string> = new Map([
  ['underline', 'underline'],
  ['strike', 'line-through'],
])

function drawMarks(marks: readonly MarkJson[]): string {
  const lines = marks.flatMap(({ _ }) => textLines.get(_) ?? [])
  const style = lines.length > 0 ? `text-decoration:${lines.join(' ')};` : ''
  return marks.map(drawMark).join('') + style
}

function drawMark({ _, value, exact, eastAsia }: MarkJson): string {
  switch (_) {
    case 'font_size':
      return `font-size:${exact ?? value}pt;`
    case 'font_family':
      return `font-family:${[value, eastAsia].map(nameFont).join('')}sans-serif;`
    case 'strong':
      return value === false ? '' : 'font-weight:bold;'
    case 'em':
      return value === false ? '' : 'font-style:italic;'
    case 'emphasis_marks': {
      const sign = { comma: 'filled sesame', circle: 'open circle' }[String(value)]
      return `text-emphasis:${sign ?? 'filled dot'};`
    }
    case 'letter_spacing':
      return `letter-spacing:${value}pt;`
    case 'color':
      return `color:${value};`
    case 'background_color':
      return `background-color:${value};`
    default:
      return ''
  }
}

const nameFont = (name: unknown) => namedFamily(String(name ?? ''))
