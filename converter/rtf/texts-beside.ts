import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocumentSettings } from './document-settings.ts'
import { type Group, type GroupStart, readText, startEach } from './group.ts'
import { type PageTextKind, pageTexts } from './group-words.ts'
import type { RtfParts } from './rtf-parts.ts'
import type { SectionFormats } from './sections/section-format.ts'
import type { Story } from './story.ts'
import { type Comment, commentParts } from './text/comment.ts'

interface TextSource {
  readonly parts: RtfParts
  readonly sections: SectionFormats
  readonly settings: DocumentSettings
  startStory(): Story
}

/**
 * Reads the texts that don't stand in the body: headers and footers, notes, comments, and what is written in shapes.
 */
export class TextsBeside {
  /** What begins with a group, by the word that says so. */
  readonly starts: ReadonlyMap<string, GroupStart> = new Map<string, GroupStart>([
    ['shptxt', group => this.#startBox(group)],
    ['dptxbxtext', group => this.#startBox(group)],
    ['footnote', group => this.#startNote(group)],
    ['annotation', group => this.#startComment(group)],
    ...startEach(pageTexts, (group, text) => this.#startPageText(group, text)),
    ...startEach(commentParts, (group, add) => this.#startCommentPart(group, add)),
  ])
  /** of the note that is read: the reader changes it at the word that makes it an endnote */
  noteKind: 'footnote' | 'endnote' = 'footnote'
  readonly #source: TextSource
  /** Gathers what is said of the next comment. Most files name its id; until then it has one that no file uses. */
  #comment: Comment = { id: '-0' }
  #commentCount = 0

  constructor(source: TextSource) {
    this.#source = source
  }

  #startCommentPart(group: Group, add: (comment: Comment, text: string) => void): void {
    readText(group, text => add(this.#comment, text.trim()))
  }

  #startComment(group: Group): void {
    const { story, characters } = group
    this.#startInnerStory(group, blocks => {
      this.#source.parts.addComment(this.#comment, blocks)
      const { id } = this.#comment
      story.runs.addElement(makeElement('w:commentReference', { 'w:id': id }), characters)
      this.#comment = { id: `-${++this.#commentCount}` }
    })
  }

  #startPageText(group: Group, [kind, pages]: PageTextKind): void {
    if (pages === 'even') this.#source.settings.hasEvenPages = true
    this.#startInnerStory(group, blocks => {
      this.#source.sections.addText({
        kind,
        pages,
        id: this.#source.parts.addPageText(kind, blocks),
      })
    })
  }

  #startNote(group: Group): void {
    const { story, characters } = group
    this.noteKind = 'footnote'
    this.#startInnerStory(group, blocks => {
      const id = this.#source.parts.addNote(this.noteKind, blocks)
      story.runs.addElement(makeElement(`w:${this.noteKind}Reference`, { 'w:id': id }), {
        ...characters,
        position: 'superscript',
      })
    })
  }

  #startBox(group: Group): void {
    const { shape } = group
    this.#startInnerStory(group, blocks => shape?.addText(blocks))
  }

  #startInnerStory(group: Group, onEnd: (blocks: XmlElement[]) => void): void {
    const story = this.#source.startStory()
    const begun: Partial<Group> = {
      story,
      destination: undefined,
      paragraph: {},
      field: undefined,
      shape: undefined,
    }
    Object.assign(group, begun)
    group.onEnd = () => onEnd(story.finish(group.paragraph))
  }
}
