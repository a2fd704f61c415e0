import { lineElements } from '#common/markup/line-elements.ts'

/** Elements that begin and end lines of their own. */
const blocks = new Set([...lineElements, 'table', 'tbody', 'tfoot', 'thead', 'tr'])
/** They take room in a line. Only pictures have a text to copy, their `alt`. */
const objects = /^(?:img|input|select|textarea|button|meter|progress)$/

/** Whether what follows the element's beginning stands in another line or cell than what is before it. */
export function startsLine({ localName }: Element): boolean {
  return localName === 'br' || localName === 'td' || localName === 'th' || blocks.has(localName)
}

/** The text as browsers copy it, but without the layout that they would make for all of it at once. */
export function* writePlainText(elements: Iterable<Element>): Generator<undefined, string> {
  const writer = new TextWriter()
  for (const element of elements) {
    writer.write(element)
    yield
  }
  return writer.parts.join('').replace(/\n$/, '')
}

class TextWriter {
  readonly parts: string[] = []
  /** to come before the next letters, if any follow */
  #lineBreaks = 0
  #isSpaceDue = false
  #isLineStart = true
  #keepsSpaces = false

  write(element: Element): void {
    const { localName } = element
    if (isHidden(element)) return
    if (localName === 'br') this.#add('\n')
    else if (objects.test(localName)) this.#add(element.getAttribute('alt') ?? '')
    else this.#writeContent(element)
  }

  #writeContent(element: Element): void {
    const { localName } = element
    const isBlock = blocks.has(localName)
    const keptSpaces = this.#keepsSpaces
    this.#keepsSpaces ||= localName === 'pre' || hasStyle(element, 'whiteSpace', /^pre/)
    if (isBlock) this.#breakLine(1)
    else if (isFurtherCell(element)) this.#add('\t')

    for (const child of shownNodes(element)) {
      if (child instanceof Element) this.write(child)
      else if (child instanceof Text) this.#writeText(child.data)
    }

    if (isBlock) this.#breakLine(localName === 'p' ? 2 : 1)
    this.#keepsSpaces = keptSpaces
  }

  #breakLine(count: number): void {
    this.#lineBreaks = Math.max(this.#lineBreaks, count)
    this.#isSpaceDue = false
  }

  #writeText(text: string): void {
    if (this.#keepsSpaces) {
      if (text) this.#add(text)
      return
    }
    const line = text.replace(/[ \t\n\r\f]+/g, ' ')
    this.#isSpaceDue ||= line.startsWith(' ')
    const words = line.replace(/^ | $/g, '')
    if (!words) return
    this.#add(words)
    this.#isSpaceDue = line.endsWith(' ')
  }

  #add(text: string): void {
    if (this.#lineBreaks > 0) {
      const isBroken = this.parts.at(-1)?.endsWith('\n') ?? false
      if (this.parts.length > 0) this.parts.push('\n'.repeat(this.#lineBreaks - Number(isBroken)))
      this.#isLineStart = true
      this.#lineBreaks = 0
    }
    if (this.#isSpaceDue && !this.#isLineStart && !/^[\n\t]/.test(text)) this.parts.push(' ')
    this.#isSpaceDue = false
    if (text) this.parts.push(text.replaceAll('\u00a0', ' '))
    this.#isLineStart = /[\n\t]$/.test(text)
  }
}

function shownNodes(element: Element): Iterable<Node> {
  const isClosed = element.localName === 'details' && !element.hasAttribute('open')
  return isClosed ? element.querySelectorAll(':scope > summary') : element.childNodes
}

function isHidden(element: Element): boolean {
  return element.hasAttribute('hidden') || hasStyle(element, 'display', /^none$/)
}

function hasStyle(element: Element, property: 'display' | 'whiteSpace', value: RegExp): boolean {
  return element.hasAttribute('style') && value.test((element as HTMLElement).style[property])
}

function isFurtherCell({ localName, previousElementSibling }: Element): boolean {
  return (localName === 'td' || localName === 'th') && previousElementSibling !== null
}
