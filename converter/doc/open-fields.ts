import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'

interface OpenField {
  /** what the mark at its beginning holds */
  readonly data: XmlElement[]
  isCode: boolean
}

/** The fields that are open at one place of a text: first comes a field's code, then its result. */
export class OpenFields {
  readonly #open: OpenField[] = []

  /** Whether characters are code, which nobody reads. */
  get isCode(): boolean {
    return this.#open.at(-1)?.isCode ?? false
  }

  begin(): XmlElement {
    const data: XmlElement[] = []
    this.#open.push({ data, isCode: true })
    // What is pushed to `data` later belongs to the mark: it needs the array itself, not a copy.
    return { ...makeElement('w:fldChar', { 'w:fldCharType': 'begin' }), children: data }
  }

  /** Describes the form blank that the innermost field is. */
  describe(data: XmlElement): void {
    this.#open.at(-1)?.data.push(data)
  }

  beginResult(): XmlElement {
    const field = this.#open.at(-1)
    if (field) field.isCode = false
    return makeElement('w:fldChar', { 'w:fldCharType': 'separate' })
  }

  end(): XmlElement {
    this.#open.pop()
    return makeElement('w:fldChar', { 'w:fldCharType': 'end' })
  }

  /** Codes end with their paragraph, or a field that was never closed would swallow the rest. */
  endParagraph(): void {
    for (const field of this.#open) field.isCode = false
  }
}
