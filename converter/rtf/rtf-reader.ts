import { codePageCharset } from '../fonts/charsets.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { type Destination, nowhere } from './destination.ts'
import { ListNumbers, ListTable } from './lists/list-tables.ts'
import { PictureReader, type StoredPicture } from './picture.ts'
import type { RtfHandler } from './scan-rtf.ts'
import { SectionFormats } from './sections/section-format.ts'
import { ShapePlace } from './shape-place.ts'
import { Story } from './story.ts'
import type { RowFormat } from './tables/row-format.ts'
import { type CharacterFormat, changeCharacters } from './text/character-format.ts'
import { ColorTable } from './text/color-table.ts'
import { FontTable } from './text/font-table.ts'
import { changeParagraph, type ParagraphFormat } from './text/paragraph-format.ts'
import { specialCharacters } from './text/special-characters.ts'

/** Where the reader leaves what doesn't stand in the body. */
export interface RtfParts {
  /** Gives the id by which the body refers to the header or footer. */
  addPageText(kind: 'header' | 'footer', blocks: readonly XmlElement[]): string
  /** Gives the note's number. */
  addNote(kind: 'footnote' | 'endnote', blocks: readonly XmlElement[]): number
  /** Gives the id by which the current text refers to the picture. */
  addPicture(picture: StoredPicture): string
}

interface Field {
  isOpen: boolean
}

/** What a group inherits from the one around it, and leaves as it was when it ends. */
interface Group {
  characters: CharacterFormat
  paragraph: ParagraphFormat
  /** Characters to pass over after one that is given by its number. */
  skipCount: number
  /** Undefined where text belongs to the story. */
  destination: Destination | undefined
  story: Story
  field: Field | undefined
  /** Of the shape that the group belongs to. */
  shape: ShapePlace | undefined
  /** Done when the group ends. */
  onEnd: (() => void) | undefined
}

/** Groups in groups; more come from damaged files. */
const deepest = 1000

/** Groups that nothing is shown of, though their names are well known. */
const ignoredGroups = new Set([
  'stylesheet',
  'info',
  'nonshppict',
  'shprslt',
  'annotation',
  'atnid',
  'atnauthor',
  'template',
  'filetbl',
  'revtbl',
  'rsidtbl',
  'tc',
  'xe',
  'txe',
  'rxe',
  'objdata',
  'falt',
  'panose',
  'themedata',
  'datastore',
  'bkmkstart',
  'bkmkend',
  'pntxtb',
  'pntxta',
])
/** Groups that older readers pass over, and that only say how what is in them looks. */
const plainGroups = new Set(['shppict', 'nesttableprops', 'pntext', 'fldrslt'])

const pageTexts: ReadonlyMap<string, readonly ['header' | 'footer', pages: string]> = new Map([
  ['header', ['header', 'default']],
  ['headerr', ['header', 'default']],
  ['headerl', ['header', 'even']],
  ['headerf', ['header', 'first']],
  ['footer', ['footer', 'default']],
  ['footerr', ['footer', 'default']],
  ['footerl', ['footer', 'even']],
  ['footerf', ['footer', 'first']],
])

/** Turns an RTF file into the elements of a modern one, while it is scanned. */
export class RtfReader implements RtfHandler {
  readonly fonts = new FontTable()
  readonly lists = new ListTable()
  readonly numbers = new ListNumbers()
  defaultFont = 0
  hasEvenPages = false

  readonly #colors = new ColorTable()
  readonly #sections = new SectionFormats()
  readonly #parts: RtfParts
  readonly #outer: Group[] = []
  readonly #body: Story
  #group: Group
  #row: RowFormat | undefined
  #charset = 'windows-1252'
  /** Bytes of one text: a character may need several, each written alone. */
  #bytes: number[] = []
  /** Fallback characters that are still to come. */
  #toSkip = 0
  #isOptional = false

  constructor(parts: RtfParts) {
    this.#parts = parts
    this.#body = this.#startStory()
    this.#group = {
      characters: {},
      paragraph: {},
      skipCount: 1,
      destination: undefined,
      story: this.#body,
      field: undefined,
      shape: undefined,
      onEnd: undefined,
    }
  }

  /** What the body of the document consists of. */
  finish(): XmlElement[] {
    this.#endText()
    while (this.#outer.length > 0) this.closeGroup()
    return [...this.#body.finish(this.#group.paragraph), this.#sections.makeProperties()]
  }

  openGroup(): void {
    this.#endText()
    if (this.#outer.length >= deepest) throw new Error('The groups are too deep.')
    this.#outer.push(this.#group)
    this.#group = { ...this.#group, onEnd: undefined }
    this.#group.destination?.openGroup?.()
  }

  closeGroup(): void {
    this.#endText()
    const ended = this.#group
    const outer = this.#outer.pop()
    if (!outer) return
    this.#group = outer
    if (ended.destination === outer.destination) outer.destination?.closeGroup?.()
    ended.onEnd?.()
  }

  text(bytes: Uint8Array): void {
    const skipped = Math.min(this.#toSkip, bytes.length)
    this.#toSkip -= skipped
    const { destination } = this.#group
    if (destination === nowhere) return
    const rest = skipped > 0 ? bytes.subarray(skipped) : bytes
    if (destination?.bytes) destination.bytes(rest)
    else for (const byte of rest) this.#bytes.push(byte)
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

  /** Signs count as text everywhere. */
  #tellDestination(destination: Destination, word: string, value: number | undefined): void {
    const character = specialCharacters.get(word)
    if (character === undefined) destination.control(word, value)
    else destination.text(character)
  }

  /** A number above 32767 is written as one below 0. */
  #addCharacter(code: number): void {
    this.#addText(String.fromCharCode(code & 0xffff))
    this.#toSkip = this.#group.skipCount
  }

  #endText(): void {
    this.#toSkip = 0
    if (this.#bytes.length === 0) return
    const bytes = Uint8Array.from(this.#bytes)
    this.#bytes = []
    const { font = this.defaultFont } = this.#group.characters
    const isTable = this.#group.destination !== undefined
    const charset = (isTable ? undefined : this.fonts.charsetOf(font)) ?? this.#charset
    this.#addText(new TextDecoder(charset).decode(bytes))
  }

  #addText(text: string): void {
    const { destination, story, characters } = this.#group
    if (destination) destination.text(text)
    else story.addText(text, characters)
  }

  #startStory(): Story {
    return new Story({ fonts: this.fonts, colors: this.#colors.colors })
  }

  /** Whether the word says what its group holds. */
  #startDestination(word: string): boolean {
    const group = this.#group
    const pageText = pageTexts.get(word)
    if (word === 'fonttbl') group.destination = this.fonts
    else if (word === 'colortbl') group.destination = this.#colors
    else if (word === 'listtable') group.destination = this.lists
    else if (word === 'listoverridetable') group.destination = this.numbers
    else if (word === 'pict') this.#startPicture(group)
    else if (word === 'field') this.#startField(group)
    else if (word === 'fldinst') this.#startInstruction(group)
    // The numbers of lists are counted anew.
    else if (word === 'pntext' && group.paragraph.list) group.destination = nowhere
    else if (word === 'listtext') group.destination = this.numbers.isEmpty ? undefined : nowhere
    else if (pageText) this.#startPageText(group, ...pageText)
    else if (word === 'footnote') this.#startNote(group)
    else if (word === 'shptxt') this.#startBox(group)
    // Of a shape, only texts and pictures in it are shown.
    else if (word === 'shpinst') group.destination = group.shape = new ShapePlace()
    else if (ignoredGroups.has(word)) group.destination = nowhere
    else return false
    return true
  }

  #startPicture(group: Group): void {
    const { story, characters, shape: around } = group
    const reader = new PictureReader(picture => {
      const inLine = `width:${picture.width / 20}pt;height:${picture.height / 20}pt`
      const style = around?.style ?? inLine
      const image = makeElement('v:imagedata', { 'r:id': this.#parts.addPicture(picture) })
      const shape = makeElement('v:rect', { style }, [image, around?.wrap])
      story.addElement(makeElement('w:pict', {}, [shape]), characters)
    })
    group.destination = reader
    group.onEnd = () => reader.end()
  }

  #startField(group: Group): void {
    const field = { isOpen: false }
    group.field = field
    group.onEnd = () => {
      if (field.isOpen) group.story.endField(group.characters)
    }
  }

  #startInstruction(group: Group): void {
    let instruction = ''
    group.destination = {
      text: text => {
        instruction += text
      },
      control() {},
    }
    group.onEnd = () => {
      if (!group.field || group.field.isOpen) return
      group.field.isOpen = true
      group.story.beginField(instruction, group.characters)
    }
  }

  #startPageText(group: Group, kind: 'header' | 'footer', pages: string): void {
    if (pages === 'even') this.hasEvenPages = true
    this.#startInnerStory(group, blocks => {
      this.#sections.addText({ kind, pages, id: this.#parts.addPageText(kind, blocks) })
    })
  }

  #startNote(group: Group): void {
    const { story, characters } = group
    this.#startInnerStory(group, blocks => {
      const id = this.#parts.addNote('footnote', blocks)
      story.addElement(makeElement('w:footnoteReference', { 'w:id': id }), {
        ...characters,
        position: 'superscript',
      })
    })
  }

  #startBox(group: Group): void {
    const { story } = group
    this.#startInnerStory(group, blocks => story.addBox(blocks))
  }

  #startInnerStory(group: Group, onEnd: (blocks: XmlElement[]) => void): void {
    const story = this.#startStory()
    Object.assign(group, {
      story,
      destination: undefined,
      paragraph: {},
      field: undefined,
      shape: undefined,
    })
    group.onEnd = () => onEnd(story.finish(group.paragraph))
  }

  #controlStory(word: string, value: number | undefined): void {
    const group = this.#group
    const { story, characters, paragraph } = group
    const character = specialCharacters.get(word)
    if (character !== undefined) {
      story.addText(character, characters)
      return
    }
    const act = storyActions.get(word)
    if (act) {
      act(story, group)
      return
    }
    if (word === 'sect') story.endParagraph(paragraph, characters, this.#sections.makeProperties())
    else if (word === 'trowd') this.#row = story.startRowFormat(paragraph)
    else if (word === 'deff') this.defaultFont = value ?? 0
    else if (word === 'ansicpg') this.#charset = codePageCharset(value ?? 1252)
    else if (word === 'mac') this.#charset = 'macintosh'
    else {
      const changed = changeCharacters(characters, word, value)
      if (changed) group.characters = changed
      else if (!this.#sections.control(word, value)) this.#changeLayout(group, word, value)
    }
  }

  /** Lines are described alike in paragraphs and cells: they belong to what was named last. */
  #changeLayout(group: Group, word: string, value: number | undefined): void {
    if (this.#row?.control(word, value)) return
    if (word === 'pard') this.#row = undefined
    group.paragraph = changeParagraph(group.paragraph, word, value) ?? group.paragraph
  }
}

type StoryAction = (story: Story, group: Group) => void

const add = (name: string, attributes: Readonly<Record<string, string>> = {}): StoryAction => {
  return (story, { characters }) => story.addElement(makeElement(name, attributes), characters)
}
const endCell: StoryAction = (story, { paragraph, characters }) =>
  story.endCell(paragraph, characters)
const endRow: StoryAction = (story, { paragraph }) => story.endRow(paragraph)

const storyActions: ReadonlyMap<string, StoryAction> = new Map<string, StoryAction>([
  ['par', (story, { paragraph, characters }) => story.endParagraph(paragraph, characters)],
  ['cell', endCell],
  ['nestcell', endCell],
  ['row', endRow],
  ['nestrow', endRow],
  ['tab', add('w:tab')],
  ['line', add('w:br')],
  ['page', add('w:br', { 'w:type': 'page' })],
  ['column', add('w:br', { 'w:type': 'column' })],
  ['chftn', add('w:footnoteRef')],
  [
    'chpgn',
    (story, { characters }) => {
      story.beginField('PAGE', characters)
      story.addText('1', characters)
      story.endField(characters)
    },
  ],
])
