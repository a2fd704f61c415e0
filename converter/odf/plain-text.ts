import { childrenNamed, isElement, type XmlElement } from '../xml/xml-element.ts'

const mostSpaces = 1000

/** The paragraphs of a cell, a note or a title, one a line. */
export function plainText(parent: XmlElement): string {
  return childrenNamed(parent, 'text:p').map(runningText).join('\n')
}

function runningText(parent: XmlElement): string {
  return parent.children
    .map(child => {
      if (!isElement(child)) return child.replace(/[ \t\r\n]+/g, joinSpaces)
      if (child.name === 'text:ruby-text') return ''
      if (child.name === 'text:s') {
        return ' '.repeat(Math.min(Number(child.attributes['text:c'] ?? 1) || 1, mostSpaces))
      }
      if (child.name === 'text:tab') return '\t'
      if (child.name === 'text:line-break') return '\n'
      return runningText(child)
    })
    .join('')
}

/** Programs for sheets write rows of spaces as they stand; a line break only indents the file. */
function joinSpaces(spaces: string): string {
  return /^ +$/.test(spaces) ? spaces : ' '
}
