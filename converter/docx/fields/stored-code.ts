import type { XmlElement } from '../../xml/xml-element.ts'
import { findCircledSign } from './circled-sign.ts'
import { type CodeRun, readEquationCode } from './equation-code.ts'
import { codeWords } from './field-code.ts'
import { readReadingCode } from './reading-code.ts'

/** Characters. Codes that people write have some hundred. */
const longestCode = 10_000

/** The code of a field, as far as it is read. */
export class StoredCode {
  #text = ''
  /** the code, cut where its letters look different, without what `addPageNumber` adds to it */
  readonly #runs: CodeRun[] = []

  get text(): string {
    return this.#text
  }

  get words(): string[] {
    return codeWords(this.#text)
  }

  /** Its first word in capitals: "PAGE", say. */
  get kind(): string {
    return this.words[0]?.toUpperCase() ?? ''
  }

  add(text: string, look?: XmlElement): void {
    if (this.#text.length >= longestCode) return
    this.#text += text
    this.#runs.push({ text, look })
  }

  /** Notes a field for the number of a page within the code, as "{PAGE}": the code may reckon with that. */
  addPageNumber(kind: string): void {
    this.#text += `{${kind}}`
  }

  /** The equation that it describes, if that is none of the other things which such codes are used for. */
  get equation(): XmlElement | undefined {
    if (!this.#isEquation) return undefined
    const isWritten = this.reading !== undefined || findCircledSign(this.#text) !== undefined
    return isWritten ? undefined : readEquationCode(this.#runs)
  }

  /** The word with its reading (`w:ruby`) that it stands for. */
  get reading(): XmlElement | undefined {
    return this.#isEquation ? readReadingCode(this.#runs) : undefined
  }

  get #isEquation(): boolean {
    return /^\s*eq\s/i.test(this.#text)
  }
}
