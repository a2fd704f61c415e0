import { decodeEntities } from '../../xml/decode-entities.ts'

export interface Tag {
  attribute(name: string): string | undefined
}

interface CellAttributes {
  r: string | undefined
  s: string | undefined
  t: string | undefined
  vm: string | undefined
}

const space = 32
const slash = 47
const colon = 58
const equalsSign = 61
const tagEnd = 62

/** Goes from tag to tag. Names come without their prefix, those of closing tags with "/". */
export class TagScanner implements Tag {
  readonly #xml: string
  #start = 0
  /** After the current tag's ">". */
  #end = 0
  #nameEnd = 0

  constructor(xml: string) {
    this.#xml = xml
  }

  /** Whether the current tag has no content. */
  get isEmpty(): boolean {
    return this.#xml.charCodeAt(this.#end - 2) === slash
  }

  next(): string | undefined {
    const xml = this.#xml
    let start = xml.indexOf('<', this.#end)
    while (start !== -1 && xml.startsWith('<!--', start)) {
      const end = xml.indexOf('-->', start)
      this.#end = end === -1 ? xml.length : end + '-->'.length
      start = xml.indexOf('<', this.#end)
    }
    if (start === -1) return undefined
    this.#start = start
    // No attribute that is met here can hold a ">".
    const end = xml.indexOf('>', start)
    this.#end = end === -1 ? xml.length : end + 1
    return this.#name()
  }

  #name(): string {
    const xml = this.#xml
    let at = this.#start + 1
    const isClosing = xml.charCodeAt(at) === slash
    if (isClosing) at++
    let from = at
    for (; at < this.#end; at++) {
      const code = xml.charCodeAt(at)
      if (code === colon) from = at + 1
      else if (code <= space || code === slash || code === tagEnd) break
    }
    this.#nameEnd = at
    const name = xml.slice(from, at)
    return isClosing ? `/${name}` : name
  }

  /** Of the current tag; its name is given without a prefix. */
  attribute(name: string): string | undefined {
    const xml = this.#xml
    let at = this.#nameEnd
    while (at < this.#end) {
      if (xml.charCodeAt(at) !== equalsSign) {
        at++
        continue
      }
      let nameEnd = at
      while (xml.charCodeAt(nameEnd - 1) <= space) nameEnd--
      let open = at + 1
      while (xml.charCodeAt(open) <= space) open++
      const close = xml.indexOf(xml[open]!, open + 1)
      if (close === -1 || close >= this.#end) return undefined
      const start = nameEnd - name.length
      const before = xml.charCodeAt(start - 1)
      if ((before <= space || before === colon) && xml.startsWith(name, start)) {
        return decodeEntities(xml.slice(open + 1, close))
      }
      at = close + 1
    }
    return undefined
  }

  /** Of a cell, in one go: there are so many of them. */
  cellAttributes(): CellAttributes {
    const xml = this.#xml
    const attributes: CellAttributes = { r: undefined, s: undefined, t: undefined, vm: undefined }
    let at = this.#nameEnd
    // Nearly always they stand as ` r="B3" s="1" t="s"`: each value begins 4 characters after its space.
    while (xml.charCodeAt(at) === space && xml.startsWith('="', at + 2)) {
      const close = xml.indexOf('"', at + 4)
      if (close === -1 || close >= this.#end) break
      const name = xml[at + 1]
      if (name === 'r') attributes.r = xml.slice(at + 4, close)
      else if (name === 's') attributes.s = xml.slice(at + 4, close)
      else if (name === 't') attributes.t = xml.slice(at + 4, close)
      at = close + 1
    }
    // Only ">" or "/>" is left.
    if (at >= this.#end - 2) return attributes
    const read = (name: keyof CellAttributes) => this.attribute(name)
    return { r: read('r'), s: read('s'), t: read('t'), vm: read('vm') }
  }

  /** Goes to the end of a cell that has a value and nothing else. Undefined for any other. */
  onlyValue(): string | undefined {
    const xml = this.#xml
    if (this.isEmpty || !xml.startsWith('<v>', this.#end)) return undefined
    const start = this.#end + '<v>'.length
    const end = xml.indexOf('<', start)
    if (!xml.startsWith('</v></c>', end)) return undefined
    this.#end = end + '</v></c>'.length
    return decodeEntities(xml.slice(start, end))
  }

  /** The text up to the next tag, without the comments in it. */
  text(): string {
    if (this.isEmpty) return ''
    const xml = this.#xml
    let text = ''
    for (;;) {
      const end = xml.indexOf('<', this.#end)
      text += decodeEntities(xml.slice(this.#end, end === -1 ? xml.length : end))
      if (end === -1 || xml[end + 1] !== '!') return text
      const isPlain = xml.startsWith('<![CDATA[', end)
      if (!isPlain && !xml.startsWith('<!--', end)) return text
      const closing = isPlain ? ']]>' : '-->'
      const close = xml.indexOf(closing, end)
      if (close === -1) {
        // It hides all that follows. To look for its end again from every cell would take minutes.
        this.#end = xml.length
        return text
      }
      if (isPlain) text += xml.slice(end + '<![CDATA['.length, close)
      this.#end = close + closing.length
    }
  }

  /** The whole element as it stands in the file; its closing tag is passed. */
  element(name: string): string {
    const start = this.#start
    let next = this.isEmpty ? undefined : this.next()
    while (next !== undefined && next !== `/${name}`) next = this.next()
    return this.#xml.slice(start, this.#end)
  }
}
