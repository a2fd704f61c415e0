import { childElement, elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { NumberCounter } from '../numbering/number-counter.ts'
import type { NumberingDefinitions } from '../numbering/numbering-definitions.ts'
import { numberText } from '../numbering/written-number.ts'
import type { PageSetup } from '../sections/page-setup.ts'
import type { DocxSettings } from '../settings.ts'
import type { ParagraphFormats } from '../styles/paragraph-formats.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import type { StyleSheet } from '../styles/style-sheet.ts'
import { textIn } from '../text/text-in.ts'
import { withoutText } from '../text/without-text.ts'

/** What `DocxSource` has for tables of contents. */
export interface ContentsSource {
  readonly styles: StyleSheet
  readonly paragraphs: ParagraphFormats
  readonly numbering: NumberingDefinitions
  readonly page: PageSetup
  readonly settings: DocxSettings
}

/** A paragraph that a table of contents may name. */
export interface Title {
  readonly element: XmlElement
  readonly text: string
  /** "2.1", or nothing */
  readonly number: string
  /** the name of its style, in lower case */
  readonly style: string
  /** from 1; 0 for what isn't a heading */
  readonly level: number
  /** what it counts in, such as "Figure" */
  readonly sequences: readonly string[]
}

/** Nobody reads a longer table of contents. */
export const mostTitles = 5000

export class TitleReader {
  readonly #source: ContentsSource
  readonly #counter = new NumberCounter()
  readonly #titles: Title[] = []

  constructor(source: ContentsSource) {
    this.#source = source
  }

  read(parent: XmlElement): readonly Title[] {
    for (const child of elements(parent)) {
      if (this.#titles.length >= mostTitles) break
      if (child.name === 'w:p') this.#add(child)
      else if (!withoutText.has(child.name)) this.read(child)
    }
    return this.#titles
  }

  #add(element: XmlElement): void {
    const { paragraphs, styles } = this.#source
    const own = paragraphs.propertiesOf(childElement(element, 'w:pPr'))
    const number = this.#numberOf(own)
    const level = (own.outlineLevel ?? -1) + 1
    const sequences = sequencesIn(element)
    const style = styles.find(own.styleId, 'paragraph')?.name ?? ''
    // No table of contents names ordinary text, so it isn't gathered. Its number counts all the same.
    const isUsual = own.styleId === undefined && level === 0 && sequences.length === 0
    const text = isUsual ? '' : textIn(element).replace(/\s+/g, ' ').trim()
    if (text) this.#titles.push({ element, text, number, style, level, sequences })
  }

  #numberOf(own: ParagraphProperties): string {
    const found = this.#source.numbering.levelOf(own.numbering, own.styleId)
    if (!found) return ''
    const { definition, index, level } = found
    const numbers = this.#counter.next(definition, index)
    return level.format === 'bullet' ? '' : numberText(level, definition.levels, numbers).trim()
  }
}

/** What the paragraph counts in. Word processors cut the code of a field into several runs where it was edited. */
function sequencesIn(paragraph: XmlElement): string[] {
  const codes: string[] = []
  for (const child of elements(paragraph)) {
    if (child.name === 'w:fldSimple') codes.push(child.attributes['w:instr'] ?? '')
    for (const part of elements(child)) {
      if (part.name === 'w:fldChar') codes.push('')
      else if (part.name === 'w:instrText') codes.push((codes.pop() ?? '') + ownText(part))
    }
  }
  return codes.flatMap(code => /^\s*SEQ\s+"?([^\s"\\]+)/i.exec(code)?.[1]?.toLowerCase() ?? [])
}
