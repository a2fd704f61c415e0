import { type CharsetDecoder, charsetDecoder } from '#common/charsets/charset-decoder.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { codePageCharset } from '../fonts/charsets.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { type Destination, nowhere } from './destination.ts'
import { DocumentSettings } from './document-settings.ts'
import { fieldGroups } from './field-groups.ts'
import { type Group, type GroupStart, readText, sendTo, startEach } from './group.ts'
import { GroupStack } from './group-stack.ts'
import { ignoredGroups, plainGroups, type TextMark, textMarks } from './group-words.ts'
import { ListNumbers } from './lists/list-numbers.ts'
import { ListTable } from './lists/list-table.ts'
import { PictureReader } from './picture.ts'
import type { RtfParts } from './rtf-parts.ts'
import type { RtfHandler } from './scan-rtf.ts'
import { SectionFormats } from './sections/section-format.ts'
import { Drawings } from './shapes/drawings.ts'
import { Story } from './story.ts'
import { storyActions } from './story-actions.ts'
import type { RowFormat } from './tables/row-format.ts'
import { changeCharacters, endFrame } from './text/character-format.ts'
import { ColorTable } from './text/color-table.ts'
import { EquationReader } from './text/equation-reader.ts'
import { FontTable } from './text/font-table.ts'
import { changeParagraph } from './text/paragraph-format.ts'
import { makeRunProperties } from './text/run-properties.ts'
import { specialCharacters } from './text/special-characters.ts'
import { StyleTable } from './text/style-table.ts'
import { TextsBeside } from './texts-beside.ts'

/** Programs that leave out of paragraphs what their styles have; all others repeat it. */
const briefGenerators = /^\s*(?:Libre|Open|Neo)Office/

/** The systems that files name in place of a code page. */
const charsetWords: ReadonlyMap<string, string> = new Map([
  ['mac', codePageCharset(10_000)],
  ['pc', codePageCharset(437)],
  ['pca', codePageCharset(850)],
])

/** Turns an RTF file into the elements of a modern one, while it is scanned. */
export class RtfReader implements RtfHandler {
  readonly fonts = new FontTable()
  readonly lists = new ListTable()
  readonly numbers = new ListNumbers()
  readonly settings = new DocumentSettings()
  readonly drawings: Drawings
  /** Whether Word wrote the file: there, each run says in which direction its punctuation runs. */
  isOfWord = false

  readonly #colors = new ColorTable()
  readonly #styles = new StyleTable()
  readonly #sections = new SectionFormats()
  readonly #textsBeside: TextsBeside
  readonly #budget: ReadingBudget
  readonly #groups: GroupStack
  readonly #body: Story
  #row: RowFormat | undefined
  #charset = 'windows-1252'
  /** the number of the language of text that names none */
  #language: number | undefined
  /** of the text that is being read, as the bytes of one character may be written one by one */
  #decoder: CharsetDecoder | undefined
  /** bytes to pass over: they repeat a character that was given by its number, for older readers */
  #toSkip = 0
  /** The word before was `*`: readers pass over the group if they don't know its name. */
  #isOptional = false
  /** Whether paragraphs leave out what their style says: see `briefGenerators`. */
  #namesStyles = false

  /** What begins with a group, by the word that says so. Drawings and texts beside the body have their own. */
  readonly #starts: ReadonlyMap<string, GroupStart> = new Map<string, GroupStart>([
    ['fonttbl', sendTo(this.fonts)],
    ['colortbl', sendTo(this.#colors)],
    ['stylesheet', sendTo(this.#styles)],
    ['listtable', sendTo(this.lists)],
    ['listoverridetable', sendTo(this.numbers)],
    ['generator', group => this.#startGenerator(group)],
    ...fieldGroups,
    ['mmath', group => this.#startEquation(group)],
    ['moMathPara', startEquationPart('moMathPara')],
    ['moMath', startEquationPart('moMath')],
    ['pntext', startMarker],
    ['listtext', startMarker],
    ...startEach(textMarks, (group, mark) => this.#startMark(group, mark)),
    ...ignoredGroups.map((word): [string, GroupStart] => [word, sendTo(nowhere)]),
  ])

  constructor(parts: RtfParts, budget: ReadingBudget) {
    this.#budget = budget
    this.drawings = new Drawings(picture => parts.addPicture(picture), budget, this.#sections)
    this.#textsBeside = new TextsBeside({
      parts,
      sections: this.#sections,
      settings: this.settings,
      startStory: () => this.#startStory(),
    })
    this.#body = this.#startStory()
    this.#groups = new GroupStack({
      characters: {},
      paragraph: {},
      skipCount: 1,
      destination: undefined,
      story: this.#body,
      field: undefined,
      shape: undefined,
      onEnd: undefined,
    })
  }

  get #group(): Group {
    return this.#groups.current
  }

  /** The font of ordinary paragraphs. */
  get usualFont(): XmlElement {
    const { font, size, language = this.#language } = this.#styles.lookOf(0).characters
    return makeRunProperties({ font, size, language }, this.fonts, [])
  }

  /** What the body of the document consists of. */
  finish(): XmlElement[] {
    this.#endText()
    while (!this.#groups.isEmpty) this.closeGroup()
    const blocks = this.#body.finish(this.#group.paragraph)
    // Without any text there still is a page, which has its header.
    if (blocks.length === 0) blocks.push(makeElement('w:p'))
    return [...blocks, this.#sections.makeProperties()]
  }

  openGroup(): void {
    this.#endText()
    this.#groups.open()
  }

  closeGroup(): void {
    this.#endText()
    this.#groups.close()
  }

  text(bytes: Uint8Array): void {
    const skipped = Math.min(this.#toSkip, bytes.length)
    this.#toSkip -= skipped
    const { destination } = this.#group
    if (destination === nowhere) return
    const rest = skipped > 0 ? bytes.subarray(skipped) : bytes
    if (destination?.bytes) destination.bytes(rest)
    else if (rest.length > 0) {
      this.#decoder ??= this.#startReading()
      this.#addText(this.#decoder.decode(rest, { stream: true }))
    }
  }

  binary(bytes: Uint8Array): void {
    const { destination } = this.#group
    if (destination instanceof PictureReader) destination.addBinary(bytes)
  }

  control(word: string, value: number | undefined): void {
    this.#endText()
    const isOptional = this.#isOptional
    this.#isOptional = word === '*'
    if (this.#isOptional || this.#group.destination === nowhere) return
    if (word === 'uc') this.#group.skipCount = Math.max(0, value ?? 1)
    else if (word === 'u') this.#addCharacter(value ?? 0)
    else if (this.#startDestination(word)) return
    else if (isOptional && !plainGroups.has(word)) this.#group.destination = nowhere
    else if (this.#group.destination) this.#tellDestination(this.#group.destination, word, value)
    else this.#controlStory(word, value)
  }

  /** Words for special characters count as text everywhere. */
  #tellDestination(destination: Destination, word: string, value: number | undefined): void {
    // The font of an equation's letters decides how they are decoded: see `#startReading`.
    const { characters } = this.#group
    const isEquation = destination instanceof EquationReader
    if (isEquation) this.#group.characters = changeCharacters(characters, word, value) ?? characters
    const character = specialCharacters.get(word)
    if (character === undefined) destination.control(word, value)
    else destination.text(character)
  }

  /** `code` is a UTF-16 unit, written as a signed number. */
  #addCharacter(code: number): void {
    this.#addText(String.fromCharCode(code & 0xffff))
    this.#toSkip = this.#group.skipCount
  }

  #endText(): void {
    this.#toSkip = 0
    if (!this.#decoder) return
    this.#addText(this.#decoder.decode())
    this.#decoder = undefined
  }

  /** Letters of the text itself and of equations are written in the character set of their font. */
  #startReading(): CharsetDecoder {
    const { characters, destination } = this.#group
    const isOther = destination && !(destination instanceof EquationReader)
    if (isOther) return charsetDecoder(destination.charset ?? this.#charset)
    return this.fonts.decoderFor(characters.font ?? this.fonts.usual, this.#charset)
  }

  #addText(text: string): void {
    const { destination, story, characters } = this.#group
    if (destination) destination.text(text)
    else story.runs.addText(text, characters)
  }

  #startStory(): Story {
    const looks = {
      fonts: this.fonts,
      styles: this.#styles,
      lists: this.numbers,
      colors: this.#colors.colors,
    }
    return new Story(looks, this.#budget)
  }

  /** Begins what the word says that its group holds. False for a word that says nothing of it. */
  #startDestination(word: string): boolean {
    const start =
      this.#starts.get(word) ?? this.drawings.starts.get(word) ?? this.#textsBeside.starts.get(word)
    if (start) start(this.#group)
    // Damaged files have lists outside of the list table.
    else if (word === 'list' && !this.#group.destination) this.#group.destination = nowhere
    else return false
    return true
  }

  #startGenerator(group: Group): void {
    readText(group, name => {
      this.#namesStyles = briefGenerators.test(name)
      this.isOfWord = /\bWord\b/.test(name)
    })
  }

  #startMark(group: Group, [name, attribute]: TextMark): void {
    readText(group, text =>
      group.story.runs.addMark(makeElement(name, { [attribute]: text.trim() })),
    )
  }

  #startEquation(group: Group): void {
    const { story } = group
    const reader = new EquationReader()
    group.destination = reader
    group.onEnd = () => {
      this.#budget.addElements(reader.count)
      for (const equation of reader.equations) story.runs.addMark(equation)
    }
  }

  #controlStory(word: string, value: number | undefined): void {
    const group = this.#group
    const { story, characters, paragraph } = group
    const character = specialCharacters.get(word)
    if (character !== undefined) {
      story.runs.addText(character, characters)
      return
    }
    const act = storyActions.get(word)
    if (act) {
      act(story, group)
      return
    }
    if (word === 's' && this.#namesStyles) this.#takeStyle(group, value ?? 0)
    else if (word === 'sect') {
      story.endParagraph(paragraph, characters, this.#sections.makeProperties())
    } else if (word === 'trowd') this.#row = story.startRowFormat(paragraph)
    else if (word === 'ftnalt') this.#textsBeside.noteKind = 'endnote'
    else if (word === 'deff') this.fonts.usual = value ?? 0
    else if (word === 'deflang') this.#language = value
    else if (word === 'ansicpg') this.#charset = codePageCharset(value ?? 1252)
    else if (charsetWords.has(word)) this.#charset = charsetWords.get(word)!
    else {
      const changed = changeCharacters(characters, word, value)
      if (changed) group.characters = changed
      else if (!this.settings.control(word, value) && !this.#sections.control(word, value)) {
        this.#changeLayout(group, word, value)
      }
    }
  }

  #takeStyle(group: Group, style: number): void {
    const { characters, paragraph } = this.#styles.lookOf(style)
    group.characters = characters
    group.paragraph = { ...paragraph, style, depth: group.paragraph.depth }
  }

  /** The same words describe the borders of words, paragraphs and cells: they belong to what was named last. */
  #changeLayout(group: Group, word: string, value: number | undefined): void {
    group.characters = endFrame(group.characters)
    // Some programs describe each cell right before its text: from `pard` on, words for borders mean the paragraph's.
    if (word === 'pard') this.#row?.endBorder()
    if (this.#row?.control(word, value)) return
    group.paragraph = changeParagraph(group.paragraph, word, value) ?? group.paragraph
  }
}

const startEquationPart = (word: string): GroupStart => {
  return ({ destination }) => destination?.control(word, undefined)
}

const startMarker: GroupStart = group => {
  group.onEnd = group.story.startMarker()
}
