import { childrenNamed, isElement, type XmlElement } from '../xml/xml-element.ts'
import { countedSpaces } from './white-space.ts'

/** A part of a text, with the styles that it is given, the outermost first. */
export interface StyledRun {
  readonly text: string
  readonly styles: readonly string[]
}

/** The paragraphs of a cell, a note or a title, one a line. */
export function plainText(parent: XmlElement): string {
  return childrenNamed(parent, 'text:p').map(runningText).join('\n')
}

/** The text of a cell, a note or a title in parts that look different. Behind `most` of them, all the rest is one without a look. */
export function styledRuns(parent: XmlElement, most: number): StyledRun[] {
  const runs: StyledRun[] = []
  const rest: string[] = []
  const add = (text: string, styles: readonly string[]) => {
    if (runs.length < most) runs.push({ text, styles })
    else rest.push(text)
  }
  for (const [at, paragraph] of childrenNamed(parent, 'text:p').entries()) {
    if (at > 0) add('\n', [])
    addRuns(paragraph, [], add)
  }
  return rest.length > 0 ? [...runs, { text: rest.join(''), styles: [] }] : runs
}

function addRuns(
  parent: XmlElement,
  styles: readonly string[],
  add: (text: string, styles: readonly string[]) => void,
): void {
  for (const child of parent.children) {
    const part = lettersOf(child)
    if (typeof part === 'string') {
      add(part, styles)
      continue
    }
    const { attributes, name } = part
    const style = name === 'text:span' ? attributes['text:style-name'] : undefined
    addRuns(part, style === undefined ? styles : [...styles, style], add)
  }
}

function runningText(parent: XmlElement): string {
  const parts = parent.children.map(lettersOf)
  return parts.map(part => (typeof part === 'string' ? part : runningText(part))).join('')
}

/** The letters that a child stands for; the child itself if it is an element with a text of its own. */
function lettersOf(child: XmlElement | string): XmlElement | string {
  if (!isElement(child)) {
    return /[\t\r\n]/.test(child) ? child.replace(/[ \t\r\n]+/g, joinSpaces) : child
  }
  if (child.name === 'text:ruby-text') return ''
  if (child.name === 'text:s') return countedSpaces(child)
  if (child.name === 'text:tab') return '\t'
  return child.name === 'text:line-break' ? '\n' : child
}

/** Programs for sheets write rows of spaces as they stand; a line break only indents the file. */
function joinSpaces(spaces: string): string {
  return /^ +$/.test(spaces) ? spaces : ' '
}
