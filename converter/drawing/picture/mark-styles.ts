import type { MarkJson } from '../../document-json.ts'
import { namedFamily } from '../../fonts/named-family.ts'

/** What CSS calls the lines at a text, which share one style: a second one would replace the first. */
const textLines: ReadonlyMap<string, string> = new Map([
  ['underline', 'underline'],
  ['strike', 'line-through'],
])

/** CSS to put before other styles: each ends with a semicolon. */
export function markStyles(marks: readonly MarkJson[]): string {
  const lines = marks.flatMap(({ _ }) => textLines.get(_) ?? [])
  const style = lines.length > 0 ? `text-decoration:${lines.join(' ')};` : ''
  return marks.map(markStyle).join('') + style
}

export function markStyle({ _, value, exact, eastAsia }: MarkJson): string {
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
