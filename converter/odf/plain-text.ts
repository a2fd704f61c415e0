import { childrenNamed, isElement, type XmlElement } from '../xml/xml-element.ts'

const mostSpaces = 1000

/** A part of a text, with the styles that it is given, the outermost first. */
export interface StyledRun {
  readonly text: string
  readonly styles: readonly string[]
}

/** The paragraphs of a cell, a note or a title, one a line. */
export function plainText(parent: XmlElement): string {
  return childrenNamed(parent, 'text:p').map(runningText).join('\n')
}

/** The same text in parts that look different. */
export function styledRuns(parent: XmlElement): StyledRun[] {
  return childrenNamed(parent, 'text:p').flatMap((paragraph, at) => [
    ...(at > 0 ? [{ text: '\n', styles: [] }] : []),
    ...runsIn(paragraph, []),
  ])
}

function runsIn(parent: XmlElement, styles: readonly string[]): StyledRun[] {
  return parent.children.flatMap(child => {
    const text = lettersOf(child)
    if (text !== undefined) return { text, styles }
    const { attributes, name } = child as XmlElement
    const style = name === 'text:span' ? attributes['text:style-name'] : undefined
    return runsIn(child as XmlElement, style === undefined ? styles : [...styles, style])
  })
}

function runningText(parent: XmlElement): string {
  return parent.children.map(child => lettersOf(child) ?? runningText(child as XmlElement)).join('')
}

/** Undefined for an element that has a text of its own. */
function lettersOf(child: XmlElement | string): string | undefined {
  if (!isElement(child)) return child.replace(/[ \t\r\n]+/g, joinSpaces)
  if (child.name === 'text:ruby-text') return ''
  if (child.name === 'text:s') {
    return ' '.repeat(Math.min(Number(child.attributes['text:c'] ?? 1) || 1, mostSpaces))
  }
  if (child.name === 'text:tab') return '\t'
  return child.name === 'text:line-break' ? '\n' : undefined
}

/** Programs for sheets write rows of spaces as they stand; a line break only indents the file. */
function joinSpaces(spaces: string): string {
  return /^ +$/.test(spaces) ? spaces : ' '
}
