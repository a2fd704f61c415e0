import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import { inCapitals } from '../../in-capitals.ts'
import { childElement, elements, isElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import type { CellTextStyle } from '../styles/paragraph-formats.ts'
import { chosenContent } from '../text/chosen-content.ts'
import type { RunFormat, TextStyle } from '../text/run-format.ts'
import { withoutText } from '../text/without-text.ts'
import { lettersOf } from './letters-of.ts'
import { pictureWidth } from './picture-width.ts'

/** How wide something is, in px. */
export interface Room {
  /** so that no word is broken */
  readonly least: number
  /** so that no line is */
  readonly most: number
}

/** The room that a paragraph of a table wants, before it is read. */
export function roomOfParagraph(
  paragraph: XmlElement,
  source: DocxSource,
  cell: CellTextStyle | undefined,
): Room {
  const properties = source.paragraphs.propertiesOf(childElement(paragraph, 'w:pPr'), cell)
  const style = source.paragraphs.textStyleOf(properties.styleId, cell)
  const { start = 0, end = 0, firstLine = 0 } = properties
  const lines = new UnbrokenLines(source, style)
  lines.read(paragraph)
  const sides = Math.max(0, start) + Math.max(0, end)
  return { least: lines.word + sides, most: lines.line + sides + Math.max(0, firstLine) }
}

/** No East Asian letter has a lower code. */
const firstEastAsian = 0x1100
const tab = 9
const hyphen = 45
const letter = /\p{L}/u

/** Follows a paragraph's text letter by letter. */
class UnbrokenLines {
  /** px of the widest so far */
  word = 0
  line = 0

  readonly #source: DocxSource
  readonly #style: TextStyle
  #openWord = 0
  #openLine = 0
  #isAfterHyphen = false

  constructor(source: DocxSource, style: TextStyle) {
    this.#source = source
    this.#style = style
  }

  read(parent: XmlElement): void {
    for (const child of elements(parent)) {
      if (child.name === 'w:r' || child.name === 'm:r') this.#readRun(child)
      else if (child.name === 'mc:AlternateContent') this.read(chosenContent(child))
      else if (!withoutText.has(child.name)) this.read(child)
    }
  }

  #readRun(run: XmlElement): void {
    const format = this.#source.runs.of(this.#style, childElement(run, 'w:rPr'))
    if (format.hidden) return
    for (const child of elements(run)) this.#readPart(child, format)
  }

  #readPart(part: XmlElement, format: RunFormat): void {
    switch (part.name) {
      case 'w:t':
      case 'm:t':
        for (const child of part.children) {
          if (isElement(child)) this.#readPart(child, format)
          else this.#addText(child, format)
        }
        return
      case 'w:noBreakHyphen':
        this.#addText('\u2011', format)
        return
      case 'w:tab':
        this.#addTab()
        return
      case 'w:br':
      case 'w:cr':
        this.#openWord = 0
        this.#openLine = 0
        return
      case 'mc:AlternateContent':
        for (const child of elements(chosenContent(part))) this.#readPart(child, format)
        return
      case 'w:drawing':
      case 'w:pict':
      case 'w:object':
        this.#openWord = 0
        this.#add(pictureWidth(part))
        this.#openWord = 0
    }
  }

  /** A line may end at a space, after a hyphen before a letter, and between any two East Asian signs. */
  #addText(text: string, format: RunFormat): void {
    const { latin, eastAsian } = lettersOf(format)
    const written = format.capitals === 'none' ? text : inCapitals(text, format.language)
    for (let at = 0; at < written.length; at++) {
      const code = written.codePointAt(at)!
      if (code > 0xffff) at++
      if (code === tab) this.#addTab()
      else if (isSpace(code)) {
        this.#openWord = 0
        this.#openLine += latin.of(code)
      } else if (code >= firstEastAsian && eastAsianLetters.test(String.fromCodePoint(code))) {
        this.#openWord = 0
        this.#add(eastAsian.of(code))
        this.#openWord = 0
      } else {
        if (this.#isAfterHyphen && letter.test(String.fromCodePoint(code))) this.#openWord = 0
        this.#add(latin.of(code))
      }
      this.#isAfterHyphen = code === hyphen
    }
  }

  #addTab(): void {
    this.#openWord = 0
    this.#add(this.#source.settings.tabStep)
  }

  #add(width: number): void {
    this.#openLine += width
    this.#openWord += width
    this.word = Math.max(this.word, this.#openWord)
    this.line = Math.max(this.line, this.#openLine)
  }
}

/** A space at which a line may end: U+2007 stands between digits, and keeps them together. */
function isSpace(code: number): boolean {
  return code <= 32 || (code >= 0x2000 && code <= 0x200b && code !== 0x2007)
}
