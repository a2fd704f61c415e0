import type { ArtRecord } from '../../art/records.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { characterElement } from './character-element.ts'
import type { CharacterFormat } from './character-format.ts'
import { paragraphElement } from './paragraph-element.ts'
import type { Numbering, ParagraphFormat } from './paragraph-format.ts'
import { rulerFormat } from './ruler.ts'
import type { StoredText, TextSign } from './stored-text.ts'
import type { LookSource } from './text-color.ts'
import type { TextStyles } from './text-styles.ts'

/** What a text takes from the page and the deck around it. */
export interface TextSurroundings {
  readonly styles: TextStyles
  readonly look: LookSource
  /** By the number that characters have for them. */
  readonly numberings: readonly (Numbering | undefined)[]
  /** `a:hlinkClick` for what a click does */
  linkOf(action: ArtRecord): XmlElement | undefined
  /** What stands in the place of a sign other than the number of the slide. */
  textOf(sign: TextSign): string
}

/** The paragraphs (`a:p`) of a text. */
export function writeText(text: StoredText, surroundings: TextSurroundings): XmlElement[] {
  return new TextWriter(text, surroundings).write()
}

class TextWriter {
  readonly #text: StoredText
  readonly #around: TextSurroundings
  /** Where the look of the text may change, in order: everything between two of them is one run. */
  readonly #borders: readonly number[]
  // How far the writer has come in the borders, and in the lists of the text. As the text is written from its start to its
  // end, these places only move on.
  #border = 0
  #paragraphRun = 0
  #characterRun = 0
  #link = 0

  constructor(text: StoredText, surroundings: TextSurroundings) {
    this.#text = text
    this.#around = surroundings
    const borders = new Set([text.text.length])
    for (const { end } of text.characters) borders.add(end)
    for (const { from, to } of text.links) borders.add(from).add(to)
    for (const at of text.signs.keys()) borders.add(at).add(at + 1)
    this.#borders = [...borders].sort((a, b) => a - b)
  }

  write(): XmlElement[] {
    const paragraphs: XmlElement[] = []
    let from = 0
    for (const line of this.#text.text.split('\r')) {
      paragraphs.push(this.#writeParagraph(from, from + line.length))
      from += line.length + 1
    }
    return paragraphs
  }

  #writeParagraph(from: number, to: number): XmlElement {
    const first = this.#formatAt(from)
    const properties = this.#paragraphProperties(from, first)
    const runs: XmlElement[] = []
    for (let at = from; at < to; ) {
      while (this.#borders[this.#border]! <= at) this.#border++
      const end = Math.min(to, this.#borders[this.#border]!)
      runs.push(this.#writeRun(at, end))
      at = end
    }
    const last =
      runs.length > 0 ? undefined : characterElement('a:endParaRPr', first ?? {}, this.#around.look)
    return makeElement('a:p', {}, [properties, ...runs, last])
  }

  #paragraphProperties(at: number, characters: CharacterFormat | undefined): XmlElement {
    const { paragraphs, kind, ruler } = this.#text
    while (paragraphs[this.#paragraphRun] && paragraphs[this.#paragraphRun]!.end <= at) {
      this.#paragraphRun++
    }
    const { level = 0, format = {} } = paragraphs[this.#paragraphRun] ?? {}
    const { styles, look, numberings } = this.#around
    const numbering = numberings[characters?.numbering ?? 0]
    const own: ParagraphFormat = {
      ...rulerFormat(ruler, level),
      ...format,
      ...(numbering && { numbering }),
    }
    const whole = { ...styles.formatAt(kind, level).paragraph, ...own }
    return paragraphElement('a:pPr', { own, whole, level }, look)
  }

  #formatAt(at: number): CharacterFormat | undefined {
    const { characters } = this.#text
    while (characters[this.#characterRun] && characters[this.#characterRun]!.end <= at) {
      this.#characterRun++
    }
    return characters[this.#characterRun]?.format
  }

  #writeRun(from: number, to: number): XmlElement {
    const { look } = this.#around
    const format = this.#formatAt(from) ?? {}
    const properties = characterElement('a:rPr', format, look, [this.#linkAt(from)])
    const sign = this.#text.signs.get(from)
    const words = (text: string) => makeElement('a:t', {}, [text])
    if (sign?.kind === 'number') {
      return makeElement('a:fld', { type: 'slidenum' }, [properties, words('‹#›')])
    }
    const text = sign ? this.#around.textOf(sign) : this.#text.text.slice(from, to)
    return makeElement('a:r', {}, [properties, words(text)])
  }

  #linkAt(at: number): XmlElement | undefined {
    const { links } = this.#text
    while (links[this.#link] && links[this.#link]!.to <= at) this.#link++
    const link = links[this.#link]
    return link && link.from <= at ? this.#around.linkOf(link.action) : undefined
  }
}
