import type { DrawnImages } from '../../container/office-package.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import type { Box } from '../../drawing/figure.ts'
import { escapeXml } from '../../images/metafile/svg-drawing.ts'
import { round } from '../../round.ts'
import type { TextBlock } from './text-block.ts'

/**
 * Columns of upright letters from right to left, as East Asian texts have them. The engine writes lines
 * only: the text becomes a picture, which the browser sets.
 */
export function drawVerticalText(
  { attrs, paragraphs, orientation }: TextBlock,
  box: Box,
  images: DrawnImages,
): string {
  const { left, top, right, bottom } = attrs.padding as Record<string, number>
  const width = Math.max(1, round(box.width))
  const height = Math.max(1, round(box.height))
  const anchor = ['flex-start', 'center', 'flex-end'][Number(attrs.vertical_align) + 1]
  const frame = `box-sizing:border-box;width:${width}px;height:${height}px;padding:${top}px ${right}px ${bottom}px ${left}px;display:flex;flex-direction:row-reverse;justify-content:${anchor}`
  const text = `writing-mode:vertical-rl;text-orientation:${orientation};height:100%`
  const lines = paragraphs.map(drawParagraph).join('')
  return images.nameOfDrawing(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}"><foreignObject width="${width}" height="${height}"><div xmlns="http://www.w3.org/1999/xhtml" style="${frame}"><div style="${text}">${lines}</div></div></foreignObject></svg>`,
  )
}

function drawParagraph({ attrs, content = [] }: NodeJson): string {
  const align = attrs?.textAlign === 'right' ? 'end' : attrs?.textAlign
  const style = `margin:0;text-align:${align};white-space:pre-wrap`
  return `<p style="${style}">${content.map(drawRun).join('') || '<br/>'}</p>`
}

function drawRun({ type, text, marks = [] }: NodeJson): string {
  if (type === 'hard_break') return '<br/>'
  const letters = type === 'text' ? escapeXml(text ?? '') : '\u3000'
  return `<span style="${marks.map(drawMark).join('')}">${letters}</span>`
}

function drawMark({ _, value, eastAsia }: MarkJson): string {
  switch (_) {
    case 'font_size':
      return `font-size:${value}pt;`
    case 'font_family':
      return `font-family:${quoteFont(value)},${quoteFont(eastAsia)};`
    case 'strong':
      return 'font-weight:bold;'
    case 'em':
      return 'font-style:italic;'
    case 'color':
      return `color:${value};`
    default:
      return ''
  }
}

const quoteFont = (name: unknown) => `'${escapeXml(String(name).replace(/['\\\n]/g, ''))}'`
