import { rightToLeftLetter } from '#common/text/characters/right-to-left-letters.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { CharacterFormat } from './text/character-format.ts'
import type { FontTable } from './text/font-table.ts'
import { makeRunProperties } from './text/run-properties.ts'

interface RunLooks {
  readonly fonts: FontTable
  readonly colors: readonly (string | undefined)[]
}

/** Gathers what stands in a paragraph. Text that looks alike becomes one run. */
export class StoryRuns {
  readonly #looks: RunLooks
  #runs: XmlElement[] = []
  /** what waits to become a run, and its format */
  #text = ''
  #format: CharacterFormat = {}
  /** what parts the last field's instruction from its result; undefined where that field was deleted */
  #resultStart: XmlElement | undefined
  /** the properties written for each format: many runs share one */
  readonly #written = new WeakMap<CharacterFormat, XmlElement>()
  /** for each format, the same one with letters that run to the left */
  readonly #leftward = new WeakMap<CharacterFormat, CharacterFormat>()

  constructor(looks: RunLooks) {
    this.#looks = looks
  }

  /** that of the last text */
  get format(): CharacterFormat {
    return this.#format
  }

  addText(text: string, format: CharacterFormat): void {
    if (format.isDeleted) return
    if (format !== this.#format) this.#endRun()
    this.#format = format
    this.#text += text
  }

  /** Something among the text: a tab, a picture, a part of a field. Gives its run; undefined for what was deleted. */
  addElement(element: XmlElement, format: CharacterFormat): XmlElement | undefined {
    if (format.isDeleted) return undefined
    this.#endRun()
    const run = this.#makeRun(element, format)
    this.#runs.push(run)
    return run
  }

  /** A place between letters, such as one that links lead to. */
  addMark(mark: XmlElement): void {
    this.#endRun()
    this.#runs.push(mark)
  }

  /** `form` describes the blank of a form that the field is. */
  beginField(instruction: string, format: CharacterFormat, form?: XmlElement): void {
    this.#addFieldMark('begin', format, form)
    this.addElement(makeElement('w:instrText', {}, [instruction]), format)
    this.#resultStart = this.#addFieldMark('separate', format)
  }

  /** Without a result the text may stand in the instruction: "[Click here]" in templates. */
  endField(format: CharacterFormat): void {
    this.#endRun()
    if (this.#resultStart && this.#runs.at(-1) === this.#resultStart) this.#runs.pop()
    this.#addFieldMark('end', format)
  }

  /** how many runs there are by now */
  get count(): number {
    this.#endRun()
    return this.#runs.length
  }

  /** Takes out all runs from that number on. */
  take(from = 0): XmlElement[] {
    this.#endRun()
    return this.#runs.splice(from)
  }

  #addFieldMark(type: string, format: CharacterFormat, form?: XmlElement): XmlElement | undefined {
    return this.addElement(makeElement('w:fldChar', { 'w:fldCharType': type }, [form]), format)
  }

  #endRun(): void {
    if (!this.#text) return
    const text = makeElement('w:t', { 'xml:space': 'preserve' }, [this.#text])
    const isLeftward = isUnmarkedRightToLeft(this.#text, this.#format)
    const format = isLeftward ? this.#leftwardOf(this.#format) : this.#format
    this.#runs.push(this.#makeRun(text, format))
    this.#text = ''
  }

  #leftwardOf(format: CharacterFormat): CharacterFormat {
    const made = this.#leftward.get(format) ?? { ...format, isAsian: false, isRightToLeft: true }
    this.#leftward.set(format, made)
    return made
  }

  #makeRun(content: XmlElement, format: CharacterFormat): XmlElement {
    let look = this.#written.get(format)
    if (!look) {
      look = makeRunProperties(format, this.#looks.fonts, this.#looks.colors)
      this.#written.set(format, look)
    }
    return makeElement('w:r', {}, [look, content])
  }
}

const latinLetter = /\p{Script=Latin}/u

/**
 * Whether a text runs to the left though its run doesn't say so: some programs describe the look of such letters once
 * for a paragraph, and mark only the words that differ.
 */
const isUnmarkedRightToLeft = (
  text: string,
  { isRightToLeft, rightToLeft }: CharacterFormat,
): boolean =>
  !isRightToLeft &&
  rightToLeft !== undefined &&
  rightToLeftLetter.test(text) &&
  !latinLetter.test(text)
