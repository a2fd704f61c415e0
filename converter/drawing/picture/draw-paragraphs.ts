import type { MarkJson, NodeJson } from '../../document-json.ts'
import { escapeXml, namedFamily } from '../../images/metafile/svg-drawing.ts'

/** The paragraphs of a text as markup for a drawing, in which the browser sets them. */
export function drawParagraphs(paragraphs: readonly NodeJson[]): string {
  return paragraphs.map(drawParagraph).join('')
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
      return `font-family:${[value, eastAsia].map(nameFont).join('')}sans-serif;`
    case 'strong':
      return value === false ? '' : 'font-weight:bold;'
    case 'em':
      return value === false ? '' : 'font-style:italic;'
    case 'underline':
      return 'text-decoration:underline;'
    case 'strike':
      return 'text-decoration:line-through;'
    case 'letter_spacing':
      return `letter-spacing:${value}pt;`
    case 'color':
      return `color:${value};`
    default:
      return ''
  }
}

const nameFont = (name: unknown) => namedFamily(String(name ?? ''))
