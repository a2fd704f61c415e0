import { makeElement } from '../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { numberFormats } from './list-styles.ts'

/** How the footnotes and the endnotes of a text are numbered. */
export class NoteNumbers {
  readonly #byKind: ReadonlyMap<string, XmlElement>

  constructor(look: XmlElement | undefined) {
    const configurations = childrenNamed(
      descendant(look, 'office:styles'),
      'text:notes-configuration',
    )
    this.#byKind = new Map(
      configurations.map(one => [one.attributes['text:note-class'] ?? 'footnote', one]),
    )
  }

  /** For the settings of a modern file */
  makeSettings(): XmlElement[] {
    return Array.from(this.#byKind, ([kind, { attributes }]) => {
      const format = numberFormats.get(attributes['style:num-format'] ?? '')
      return makeElement(`w:${kind === 'endnote' ? 'endnote' : 'footnote'}Pr`, {}, [
        format ? makeElement('w:numFmt', { 'w:val': format }) : undefined,
        // How many numbers are left out
        makeElement('w:numStart', { 'w:val': (Number(attributes['text:start-value']) || 0) + 1 }),
        attributes['text:start-numbering-at'] === 'page'
          ? makeElement('w:numRestart', { 'w:val': 'eachPage' })
          : undefined,
      ])
    })
  }

  /** What the text shows for a note that has a sign of its own, or a number that nothing else tells. */
  signOf(note: XmlElement): string | undefined {
    const citation = childElement(note, 'text:note-citation')
    const label = citation?.attributes['text:label']
    if (label) return label
    const kind = note.attributes['text:note-class'] ?? 'footnote'
    const isOfChapter = this.#byKind.get(kind)?.attributes['text:start-numbering-at'] === 'chapter'
    return (isOfChapter && citation && ownText(citation)) || undefined
  }
}

/** Files leave it to the reader to write a note's number, or its own sign, before its text. */
export function withNoteNumber(
  paragraph: XmlElement,
  kind: string,
  sign: string | undefined,
): XmlElement {
  const [properties, ...content] = paragraph.children
  const number = makeRaised(sign ? makeText(sign) : makeElement(`w:${kind}Ref`))
  const space = makeElement('w:r', {}, [makeText(' ')])
  return { ...paragraph, children: [properties!, number, space, ...content] }
}

const makeText = (text: string) => makeElement('w:t', { 'xml:space': 'preserve' }, [text])

function makeRaised(content: XmlElement): XmlElement {
  const raised = makeElement('w:rPr', {}, [makeElement('w:vertAlign', { 'w:val': 'superscript' })])
  return makeElement('w:r', {}, [raised, content])
}
