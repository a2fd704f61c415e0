/*
 * Turns the content of a paragraph into runs, links, fields and notes by walking through it in the
 * order of the file. `writeContent` handles text and passes elements to `writeElement`, which
 * comes back to it for whatever has content of its own, with a look that is laid over the outer
 * one. White space, letter case and the script of the latest word are remembered between the
 * calls, so a paragraph needs one instance and its pieces have to come in order. Drawings and the
 * blocks of notes and comments are left to `TextAround`.
 */
import { showOpenSigns } from '../../fonts/open-signs.ts'
import { makeElement } from '../../xml/make-element.ts'
import {
  childElement,
  elements,
  isElement,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { isDrawing } from '../drawing/shape-writer.ts'
import type { LookOverlays } from '../look-overlays.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { runsLeft } from '../runs-left.ts'
import { countedSpaces, WhiteSpace } from '../white-space.ts'
import { answerOf, fieldCode, openField } from './fields.ts'
import { LetterCase } from './letter-case.ts'
import { partLinedWords } from './lined-words.ts'
import { makeNumberRun, withNoteNumber } from './note-numbers.ts'
import { pageStart } from './page-starts.ts'
import { makeRunProperties } from './run-properties.ts'
import { ScriptLooks, withinBudget } from './script-looks.ts'
import type { TextParts } from './text-parts.ts'

/** Elements of which nothing is shown among the words around them, though they have text. */
export const hiddenElements: ReadonlySet<string> = new Set([
  'text:tracked-changes',
  'office:annotation',
  'office:forms',
  'text:sequence-decls',
  'text:variable-decls',
  'text:user-field-decls',
  'text:note-citation',
])
/** Elements around words or between them that show nothing themselves, so that white space goes on as if they weren't there */
const unseen =
  /^text:(?:span|a|meta|ruby|ruby-base|ruby-text|soft-page-break|(?:bookmark|change|[a-z-]+-mark)(?:-start|-end)?)$/

/** What the runs of a paragraph need of the text that it belongs to. */
export interface TextAround {
  readonly styles: OdfStyles
  readonly parts: TextParts
  readonly looks: LookOverlays
  /** The blocks of a note or a comment. */
  writeApart(parent: XmlElement | undefined): XmlElement[]
  /** `look` is that of the letters beside it, and of their paragraph. */
  writeDrawing(drawing: XmlElement, look: Properties): XmlElement[]
  /** Has to be called where the author saw the next page begin. */
  flowOn(): void
}

/** Writes the runs of one paragraph, from its first letter on: how each looks may depend on what is before it. */
export class RunWriter {
  readonly #around: TextAround
  readonly #space = new WhiteSpace()
  readonly #scripts: ScriptLooks
  readonly #letters = new LetterCase()

  /** `look` is that of the paragraph. */
  constructor(around: TextAround, look: Properties) {
    this.#around = around
    // Until the first word, spaces and numbers look as the direction of the paragraph suggests, so
    // the starting value has to come from the paragraph's look, not from that of a span.
    this.#scripts = new ScriptLooks(runsLeft(look))
  }

  /** All that stands in the paragraph, or in a part of it. */
  writeContent(parent: XmlElement, look: Properties): XmlElement[] {
    return parent.children.flatMap(child => {
      if (isElement(child)) return this.writeElement(child, look)
      // White space is joined first, as what is left of it depends on the text before, perhaps in
      // another element. What is empty after all three steps gets no run.
      const text = this.#letters.show(showOpenSigns(this.#space.join(child)), look)
      if (text === '') return []
      return this.#writeText(text, look)
    })
  }

  writeElement(element: XmlElement, look: Properties): XmlElement[] {
    const { name, attributes } = element
    // Asks for the look only when called, so that a tab or a space looks like the word written
    // last before it.
    const run = (content: XmlElement) => [this.#makeRun(content, this.#scripts.here(look))]
    // Has to come before any return: hidden elements, too, end the white space before them, unless
    // `unseen` names them.
    if (!unseen.test(name)) this.#space.passOther()
    const { parts, looks } = this.#around
    const { annotations } = parts
    // Has to stand before the check of `hiddenElements`, which holds the same name and drops the
    // comment where `annotations` is undefined.
    if (annotations && name === 'office:annotation') {
      return [annotations.add(element, this.#around.writeApart(element))]
    }
    if (annotations && name === 'office:annotation-end') return annotations.end(element)
    if (hiddenElements.has(name)) return []
    if (name === 'text:tab') return run(makeElement('w:tab'))
    if (name === 'text:line-break') return run(makeElement('w:br'))
    if (name === 'text:s') {
      return run(makeElement('w:t', { 'xml:space': 'preserve' }, [countedSpaces(element)]))
    }
    if (name === 'text:span') {
      return this.writeContent(element, looks.over(look, 'text', attributes['text:style-name']))
    }
    if (name === 'text:a' || name === 'draw:a') return this.#writeLink(element, look)
    if (name === 'text:ruby') return [makeElement('w:r', {}, [this.#writeRuby(element, look)])]
    if (name === 'text:note') return this.#writeNote(element, look)
    if (name === 'field:fieldmark') {
      const answer = answerOf(element)
      return answer ? run(makeElement('w:t', {}, [answer])) : []
    }
    const code = fieldCode(element)
    if (code) return this.#writeField(code, element, look)
    if (isDrawing(element)) return this.#around.writeDrawing(element, look)
    if (name === 'text:soft-page-break') {
      // Called even where no page start is written, since the text around counts on it.
      this.#around.flowOn()
      return parts.knowsPageEnds ? [pageStart] : []
    }
    if (name === 'text:bookmark' || name === 'text:bookmark-start') {
      return [makeElement('w:bookmarkStart', { 'w:name': attributes['text:name'] })]
    }
    // Elements that nothing above knows are looked through: their words are kept, in the look
    // around them.
    return this.writeContent(element, look)
  }

  #writeField(code: string, element: XmlElement, look: Properties): XmlElement[] {
    const result = this.writeContent(element, look)
    if (result.length > 0) return [makeElement('w:fldSimple', { 'w:instr': code }, result)]
    // Without a result, the runs of the field's own parts say how it looks.
    return openField(code).map(part => this.#makeRun(part, this.#scripts.here(look)))
  }

  #writeText(text: string, look: Properties): XmlElement[] {
    const parts = this.#scripts.part(text, look).flatMap(partLinedWords)
    // Nine parts ask the budget for 9 × 3 = 27 elements. If it refuses, the text becomes one run
    // in the look that it came with, but `#scripts` has moved on to its last word all the same.
    return withinBudget(parts, { text, look }, this.#around.parts.budget).map(part =>
      this.#makeRun(makeElement('w:t', { 'xml:space': 'preserve' }, [part.text]), part.look),
    )
  }

  #writeLink(element: XmlElement, look: Properties): XmlElement[] {
    const { parts, looks } = this.#around
    const address = element.attributes['xlink:href'] ?? ''
    const style = element.attributes['text:style-name'] ?? 'Internet_20_link'
    const runs = this.writeContent(element, looks.over(look, 'text', style))
    // `#Notes` leads to the bookmark `Notes` in the document; any other address is registered with
    // `parts`, and the link holds the id that this returns.
    const target = address.startsWith('#')
      ? { 'w:anchor': address.slice(1) }
      : { 'r:id': parts.addLink(address) }
    return [makeElement('w:hyperlink', target, runs)]
  }

  #writeRuby(element: XmlElement, look: Properties): XmlElement {
    const partOf = (name: string) => {
      const part = childElement(element, name)
      if (!part) return []
      const own = this.#around.looks.over(look, 'text', part.attributes['text:style-name'])
      return this.writeContent(part, own)
    }
    // Written before the text above it, as in `text:ruby`, because both share the remembered white
    // space and script. A part that is absent leaves its element empty.
    const base = makeElement('w:rubyBase', {}, partOf('text:ruby-base'))
    return makeElement('w:ruby', {}, [base, makeElement('w:rt', {}, partOf('text:ruby-text'))])
  }

  #writeNote(element: XmlElement, look: Properties): XmlElement[] {
    const { parts, styles, looks } = this.#around
    const { noteNumbers } = parts
    const kind = element.attributes['text:note-class'] === 'endnote' ? 'endnote' : 'footnote'
    const sign = noteNumbers.signOf(element)
    const names = noteNumbers.stylesOf(kind)
    const body = childElement(element, 'text:note-body')
    const blocks = this.#around.writeApart(body)
    // The number goes into the first paragraph, so a note that begins with anything else gets
    // none. This replaces an entry of the array from `writeApart`, and it has to happen before
    // `addNote` takes the blocks.
    if (blocks[0]?.name === 'w:p') {
      const [first] = body ? elements(body) : []
      const ofText = styles.propertiesOf('paragraph', first?.attributes['text:style-name'])
      const citation = childElement(element, 'text:note-citation')
      blocks[0] = withNoteNumber(
        blocks[0],
        { kind, sign, ...noteNumbers.around(kind) },
        citation ? ownText(citation) : '',
        looks.over(ofText, 'text', names.before),
        styles,
      )
    }
    // A note with a sign of its own, such as `*`, is marked with `w:customMarkFollows`, and the
    // sign follows in a second run. Otherwise the reference alone stands for the number.
    const reference = makeElement(`w:${kind}Reference`, {
      'w:id': parts.addNote(kind, blocks),
      'w:customMarkFollows': sign ? 1 : undefined,
    })
    // The note's style is laid over the look of the word before it, whose script thereby decides
    // on the size and font, too.
    const run = makeNumberRun(looks.over(this.#scripts.here(look), 'text', names.inText), styles)
    if (!sign) return [run(reference)]
    return [run(reference), run(makeElement('w:t', { 'xml:space': 'preserve' }, [sign]))]
  }

  #makeRun(content: XmlElement, look: Properties): XmlElement {
    return makeElement('w:r', {}, [makeRunProperties(look, this.#around.styles), content])
  }
}
