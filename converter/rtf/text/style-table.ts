import { chainOf } from '../../chain-of.ts'
import type { Destination } from '../destination.ts'
import { type CharacterFormat, changeCharacters, endFrame } from './character-format.ts'
import { longestName } from './longest-name.ts'
import { changeParagraph, type ParagraphFormat } from './paragraph-format.ts'

interface Style {
  name: string
  /** the style that it changes */
  base?: number
  characters: CharacterFormat
  paragraph: ParagraphFormat
}

/** How a style makes a paragraph and its text look. */
export type StyleLook = Readonly<Pick<Style, 'characters' | 'paragraph'>>

const headingName = /^heading ([1-9])\b/i

/** The paragraph styles of a file. Those of characters and tables are marked as optional: the reader passes over them. */
export class StyleTable implements Destination {
  readonly #styles = new Map<number, Style>()
  #current: Style = this.#begin(0)
  /** those whose groups are open around the current one: a style may hold a group with its keys on the keyboard */
  readonly #outer: Style[] = []

  openGroup(): void {
    this.#outer.push(this.#current)
    this.#current = this.#begin(0)
  }

  closeGroup(): void {
    this.#current = this.#outer.pop() ?? this.#current
  }

  control(word: string, value: number | undefined): void {
    if (word === 's') this.#current = this.#begin(value ?? 0)
    else if (word === 'sbasedon') this.#current.base = value
    else {
      const style = this.#current
      const characters = changeCharacters(style.characters, word, value)
      if (characters) style.characters = characters
      else {
        style.characters = endFrame(style.characters)
        style.paragraph = changeParagraph(style.paragraph, word, value) ?? style.paragraph
      }
    }
  }

  text(text: string): void {
    this.#current.name = (this.#current.name + text).slice(0, longestName)
  }

  /** With all that it takes from others. */
  lookOf(number: number): StyleLook {
    const chain = chainOf(this.#styles.get(number), ({ base }) =>
      base === undefined ? undefined : this.#styles.get(base),
    )
    return chain.reduceRight<StyleLook>(
      (below, { characters, paragraph }) => ({
        characters: { ...below.characters, ...characters },
        paragraph: { ...below.paragraph, ...paragraph },
      }),
      { characters: {}, paragraph: {} },
    )
  }

  /** Counted from 0; undefined for what is no heading. */
  headingLevel(number: number | undefined): number | undefined {
    const level = headingName.exec(this.#styles.get(number ?? 0)?.name.trim() ?? '')?.[1]
    return level === undefined ? undefined : Number(level) - 1
  }

  #begin(number: number): Style {
    const style = this.#styles.get(number) ?? { name: '', characters: {}, paragraph: {} }
    this.#styles.set(number, style)
    return style
  }
}
