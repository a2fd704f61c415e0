import { LetterWidths } from '../../fonts/letter-widths.ts'
import { isBoldWeight } from '../../is-bold-weight.ts'
import { makeElement } from '../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { fontOf } from '../font-of.ts'
import { readPt, usualFontSize } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { numberFormats } from './list-level.ts'
import { makeRunProperties } from './run-properties.ts'

export type NoteKind = 'footnote' | 'endnote'

/** How the footnotes and the endnotes of a text are numbered. */
export class NoteNumbers {
  readonly #byKind: ReadonlyMap<string, XmlElement>

  /** `look` is the root of "styles.xml". */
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
        // The file says how many numbers are left out before the first one.
        makeElement('w:numStart', { 'w:val': (Number(attributes['text:start-value']) || 0) + 1 }),
        attributes['text:start-numbering-at'] === 'page'
          ? makeElement('w:numRestart', { 'w:val': 'eachPage' })
          : undefined,
      ])
    })
  }

  /** The names of styles for the numbers in the text, and for those before the notes. */
  stylesOf(kind: NoteKind): { readonly inText: string; readonly before: string } {
    const { attributes = {} } = this.#byKind.get(kind) ?? {}
    const prefix = kind === 'footnote' ? 'Footnote' : 'Endnote'
    return {
      inText: attributes['text:citation-body-style-name'] ?? `${prefix}_20_anchor`,
      before: attributes['text:citation-style-name'] ?? `${prefix}_20_Symbol`,
    }
  }

  /** What stands before and behind the number at the beginning of a note. */
  around(kind: NoteKind): Pick<NumberedNote, 'prefix' | 'suffix'> {
    const { attributes = {} } = this.#byKind.get(kind) ?? {}
    return {
      prefix: attributes['style:num-prefix'] ?? '',
      suffix: attributes['style:num-suffix'] ?? '',
    }
  }

  /** What the text shows for a note that has its own sign, or a number that only the file knows. */
  signOf(note: XmlElement): string | undefined {
    const citation = childElement(note, 'text:note-citation')
    const label = citation?.attributes['text:label']
    if (label) return label
    const kind = note.attributes['text:note-class'] ?? 'footnote'
    const isOfChapter = this.#byKind.get(kind)?.attributes['text:start-numbering-at'] === 'chapter'
    return (isOfChapter && citation && ownText(citation)) || undefined
  }
}

interface NumberedNote {
  readonly kind: NoteKind
  /** what the note has in the place of a number, such as "*" */
  readonly sign: string | undefined
  /** What stands around the number at the beginning of the note, but not around the one in the text. */
  readonly prefix: string
  readonly suffix: string
}

/**
 * Files leave it to the reader to write a note's number, or its own sign, before its text. That follows at once, or where
 * its other lines begin if the number has room before them. `written` is the number as the file's program showed it, `look`
 * is that of the number.
 */
export function withNoteNumber(
  paragraph: XmlElement,
  { kind, sign, prefix, suffix }: NumberedNote,
  written: string,
  look: Properties,
  styles: OdfStyles,
): XmlElement {
  const [properties, ...content] = paragraph.children
  const run = makeNumberRun(look, styles)
  const number = sign ? makeText(sign) : makeElement(`w:${kind}Ref`)
  const parts = [prefix && makeText(prefix), number, suffix && makeText(suffix)]
  const hanging = -(readPt(look.get('fo:text-indent')) ?? 0)
  const hasRoom = widthOf(prefix + written + suffix, look, styles) < hanging
  return {
    ...paragraph,
    children: [
      properties!,
      ...parts.flatMap(part => (part ? [run(part)] : [])),
      ...(hasRoom ? [makeElement('w:r', {}, [makeElement('w:tab')])] : []),
      ...content,
    ],
  }
}

const makeText = (text: string) => makeElement('w:t', { 'xml:space': 'preserve' }, [text])

/** pt */
function widthOf(text: string, look: Properties, styles: OdfStyles): number {
  const size = readPt(look.get('fo:font-size')) ?? usualFontSize
  const font = fontOf('', look, styles) ?? ''
  // `LetterWidths` gives widths in the unit of the size that it gets.
  return new LetterWidths(font, size, isBoldWeight(look.get('fo:font-weight'))).ofText(text)
}

/** Modern files raise the numbers of notes unless they say that these stand on the line. */
export function makeNumberRun(
  look: Properties,
  styles: OdfStyles,
): (content: XmlElement) => XmlElement {
  const properties = makeRunProperties(look, styles)
  const isPlaced = ['w:vertAlign', 'w:position'].some(name => childElement(properties, name))
  const onLine = makeElement('w:vertAlign', { 'w:val': 'baseline' })
  const placed = isPlaced
    ? properties
    : { ...properties, children: [...properties.children, onLine] }
  return content => makeElement('w:r', {}, [placed, content])
}
