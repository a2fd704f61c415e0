import { textRun } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { HtmlLook } from './html-look.ts'

/** An element that stands beside the text around it, such as a frame. */
interface Aside {
  /** index of its first run */
  readonly start: number
  readonly ignoresSpace: boolean
  /** Paragraphs have ended in it. Without any, it is a large letter or the like, which stays in its line. */
  hasBlocks: boolean
}

/** No line has room for more. */
const mostTabs = 99

/** Gathers what stands in the lines of a paragraph, as the runs of a Word file. */
export class HtmlRuns {
  readonly #runs: XmlElement[] = []
  /** A space at the start of a line, or after another one, doesn't count. */
  #ignoresSpace = true
  /** those that are open, the innermost last */
  readonly #asides: Aside[] = []

  /** Paragraphs that end from now on leave the text around them whole, which goes on behind `endAside`. */
  beginAside(): void {
    const [start, ignoresSpace] = [this.#runs.length, this.#ignoresSpace]
    this.#asides.push({ start, ignoresSpace, hasBlocks: false })
  }

  get hasBlocksAside(): boolean {
    return this.#asides.at(-1)?.hasBlocks ?? false
  }

  endAside(): void {
    const aside = this.#asides.pop()
    if (aside?.hasBlocks) this.#ignoresSpace = aside.ignoresSpace
  }

  /** Adds text as the page's source has it, where line ends and several spaces are mostly shown as one space. */
  addSource(text: string, look: HtmlLook): void {
    if (look.isMarker) {
      this.addText(text.replace(/\s+/g, ''), look)
      return
    }
    if (look.isPreformatted) {
      this.addText(text, look)
      return
    }
    const collapsed = text.replace(/[ \t\n\r\f]+/g, ' ')
    this.addText(this.#ignoresSpace ? collapsed.replace(/^ /, '') : collapsed, look)
  }

  addText(text: string, look: HtmlLook): void {
    if (look.isHidden || text === '') return
    this.#add(textRun(text, [...look.run.values()]), look)
    this.#ignoresSpace = /[ \n]$/.test(text)
  }

  addPicture(picture: XmlElement, look: HtmlLook): void {
    this.#add(picture, look)
    this.#ignoresSpace = false
  }

  #add(run: XmlElement, { link }: HtmlLook): void {
    this.#runs.push(link ? makeField(`HYPERLINK "${link.replaceAll('"', '%22')}"`, run) : run)
  }

  /** `text` is the code of a field of Word's in quotes, such as the number of the page. */
  addField(text: string, look: HtmlLook): void {
    if (look.isHidden) return
    const code = text.replace(/^["'\s]+|["'\s]+$/g, '').toUpperCase()
    if (!/^(?:PAGE|NUMPAGES)$/.test(code)) return
    this.#runs.push(makeField(code, textRun('1', [...look.run.values()])))
    this.#ignoresSpace = false
  }

  addTabs(count: number, look: HtmlLook): void {
    if (count >= 1 && count <= mostTabs) this.addText('\t'.repeat(count), look)
    this.#ignoresSpace = true
  }

  /** Ends the paragraph and gives its runs. */
  end(): readonly XmlElement[] {
    const aside = this.#asides.at(-1)
    if (aside) aside.hasBlocks = true
    this.#ignoresSpace = true
    return this.#runs.splice(aside?.start ?? 0)
  }
}

const makeField = (code: string, result: XmlElement): XmlElement =>
  makeElement('w:fldSimple', { 'w:instr': code }, [result])
