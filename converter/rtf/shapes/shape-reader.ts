import { anchorOrigin, type StoredAnchor, unwrapped } from '../../art/anchored-shape.ts'
import type { ArtBox, Shape } from '../../art/shape.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { Destination } from '../destination.ts'
import { readProperties } from './shape-properties.ts'

/** A shape and what is written in it and its members. */
export interface WrittenShape {
  readonly shape: Shape
  readonly anchor: StoredAnchor
  readonly texts: ReadonlyMap<Shape, readonly XmlElement[]>
}

/** Reads what is said of a shape or group, in words and in pairs of a name and a value. */
export class ShapeReader implements Destination {
  readonly #words = new Map<string, number>()
  readonly #properties = new Map<string, string>()
  readonly #members: WrittenShape[] = []
  #text: XmlElement[] | undefined
  #name = ''
  #isName = false

  control(word: string, value = 0): void {
    this.#isName = word === 'sn'
    if (this.#isName) this.#name = ''
    else if (word === 'sv') this.#properties.set(this.#name, '')
    else this.#words.set(word, value)
  }

  text(text: string): void {
    if (this.#isName) this.#name += text
    else if (this.#properties.has(this.#name)) {
      this.#properties.set(this.#name, this.#properties.get(this.#name) + text)
    }
  }

  /** A picture that is the value of the current property, by its number. */
  addPicture(number: number): void {
    this.#properties.set(this.#name, String(number))
  }

  addText(blocks: readonly XmlElement[]): void {
    this.#text ??= []
    for (const block of blocks) this.#text.push(block)
  }

  addMember(member: WrittenShape): void {
    this.#members.push(member)
  }

  /**
   * Like `finish`, for a shape in a field, whose place open office programs always write as if it counted from its letter. One
   * that is as wide as the paper can only count from the paper's corner. `paperWidth` is in 1/20 pt.
   */
  finishInField(paperWidth: number): WrittenShape {
    const { left, width } = this.#box
    if (left === 0 && Math.abs(width - paperWidth) <= mostOff) {
      for (const name of ['posrelh', 'posrelv']) {
        this.#properties.set(name, String(anchorOrigin.page))
      }
    }
    return this.finish()
  }

  /** All that was read. */
  finish(): WrittenShape {
    const get = (name: string) => Number.parseInt(this.#properties.get(name) ?? '', 10) || 0
    const word = (name: string) => this.#word(name)
    const shape: Shape = {
      id: word('lid'),
      preset: get('shapeType'),
      flipH: get('fFlipH') === 1 || get('fRelFlipH') === 1,
      flipV: get('fFlipV') === 1 || get('fRelFlipV') === 1,
      options: readProperties(this.#properties),
      members: this.#members.map(member => member.shape),
      space: this.#members.length > 0 ? boxBetween(side => get(`group${side}`)) : undefined,
      box: boxBetween(side => get(`rel${side}`)),
      isBackground: false,
    }
    const texts = new Map(this.#members.flatMap(member => [...member.texts]))
    if (this.#text) texts.set(shape, this.#text)
    const anchor = {
      box: this.#box,
      originH: this.#origin('bx'),
      originV: this.#origin('by'),
      wrap: this.#words.get('shpwr') ?? unwrapped,
      textSide: word('wrk'),
      isBehindText: word('fblwtxt') === 1,
      order: word('z'),
      isInLine: get('fPseudoInline') === 1,
    }
    return { shape, anchor, texts }
  }

  get #box(): ArtBox {
    return boxBetween(side => this.#word(side.toLowerCase()))
  }

  #word(name: string): number {
    return this.#words.get(`shp${name}`) ?? 0
  }

  /** Open office programs leave out the word where a place counts from the page's side. */
  #origin(axis: 'bx' | 'by'): number {
    if (this.#words.has(`shp${axis}page`)) return anchorOrigin.page
    if (this.#words.has(`shp${axis}margin`)) return anchorOrigin.margin
    const isFromText = axis === 'by' || this.#words.has('shpbxcolumn')
    return isFromText ? anchorOrigin.text : anchorOrigin.page
  }
}

/** 1/20 pt that a shape may be off its place by rounding */
const mostOff = 2

/** Whether a shape in a field stands on its line like a letter. Others are placed freely, though in a field, too. */
export const isOnLine = ({ left, top, height }: ArtBox): boolean =>
  left === 0 && height > 0 && Math.abs(top + height) <= mostOff

type Side = 'Left' | 'Top' | 'Right' | 'Bottom'

function boxBetween(at: (side: Side) => number): ArtBox {
  const [left, top] = [at('Left'), at('Top')]
  return { left, top, width: at('Right') - left, height: at('Bottom') - top }
}
