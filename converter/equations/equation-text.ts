import {
  childElement,
  childrenNamed,
  elements,
  isElement,
  type XmlElement,
} from '../xml/xml-element.ts'
import { accentOf } from './accent-signs.ts'
import { arrayRows } from './array-rows.ts'
import { boxAround, type EquationBox } from './equation-box.ts'
import { type EquationPiece, narrowRoom, type PieceLook, signLook } from './equation-pieces.ts'
import { innerIndex } from './inner-index.ts'
import { hair, joinToDrawn, withRoomForTail, wordJoiner } from './join-pieces.ts'
import { fractionKind, isPrimes, isUnseen, propertyOf } from './part-properties.ts'
import { letterAfter, letterBefore, needsSpace, withRoom } from './room-around-signs.ts'
import { runPieces } from './run-pieces.ts'

/** Lays out the parts of an equation that can't be written as text in a line. */
interface PartLayout {
  layOut(element: XmlElement): EquationBox
  layOutSign(nary: XmlElement): EquationBox
  layOutIndices(element: XmlElement, base: EquationBox): EquationBox
  layOutBracket(sign: string, inner: EquationBox, look: PieceLook): EquationBox | undefined
}

/**
 * An equation in lines of text. Parts that need more than a line, such as fractions, are drawn by `layout`. Without one,
 * all is text: "(a+b)/c", "√(x+1)", and the rows of matrices one after the other.
 */
export function equationText(equation: XmlElement, layout?: PartLayout): EquationPiece[] {
  if (layout && isEndless(equation)) return plainLines(equation)
  const all: EquationPiece[] = []
  read(equation, undefined, all, layout)
  const pieces = all.filter(({ text, drawn }) => text !== '' || drawn)
  return pieces
    .map((piece, index) =>
      withRoom(piece, letterBefore(pieces[index - 1]), letterAfter(pieces[index + 1])),
    )
    .flatMap(joinToDrawn)
    .flatMap(withRoomForTail)
}

/** Letters and parts of an equation whose parts are still drawn: more than fit a page. */
const mostSigns = 15_000

function isEndless(equation: XmlElement): boolean {
  let left = mostSigns
  const count = ({ children }: XmlElement): void => {
    for (const child of children) {
      if (left < 0) return
      if (!isElement(child)) left -= child.length
      else if (!child.name.endsWith('Pr')) {
        left -= 1
        count(child)
      }
    }
  }
  count(equation)
  return left < 0
}

/** The equation as a single text for each line, all in one look. */
function plainLines(equation: XmlElement): EquationPiece[] {
  const look = signLook(equation)
  const text = equationText(equation)
    .map(piece => piece.text)
    .join('')
  return text
    .split(/(\n)/)
    .filter(line => line !== '')
    .map(line => ({ text: line, script: undefined, look }))
}
/** as wide as `narrowRoom`, but lines may end at it */
const thinSpace = '\u2009'
/** a third of the letters' size, at which no line ends */
const widerRoom = `\u2004${wordJoiner}`

/** Between parts that stand below each other elsewhere: the cells of a row, and the rows */
const betweenCells = '\u2002'
const betweenRows = `;${betweenCells}`

/** A letter may be two UTF-16 units, and have accents that are characters of their own. */
const severalLetters = /\P{M}\p{M}*\P{M}/u

/** Room between an equation and its number, where that can't stand at the margin. */
const beforeNumber = '\u2003\u2003'

/** Elements that are always drawn as a whole. */
const builtElements = new Set([
  'm:acc',
  'm:rad',
  'm:limLow',
  'm:limUpp',
  'm:sPre',
  'm:m',
  'm:bar',
  'm:borderBox',
  'm:groupChr',
  'm:overstrike',
])

function isBuilt(element: XmlElement): boolean {
  const kind = element.name === 'm:f' ? fractionKind(element) : undefined
  return (kind !== undefined && kind !== 'lin') || builtElements.has(element.name)
}

/** Writes one element into the line, with what the readers below need for it. */
class TextPart {
  readonly element: XmlElement
  readonly script: EquationPiece['script']
  /** All of the line so far */
  readonly pieces: EquationPiece[]
  readonly layout: PartLayout | undefined
  readonly #look: EquationPiece['look']

  constructor(
    element: XmlElement,
    script: EquationPiece['script'],
    pieces: EquationPiece[],
    layout: PartLayout | undefined,
  ) {
    this.element = element
    this.script = script
    this.pieces = pieces
    this.layout = layout
    this.#look = signLook(element)
  }

  add(text: string): void {
    this.pieces.push(this.#sign(text))
  }

  #sign(text: string): EquationPiece {
    return { text, script: this.script, look: this.#look }
  }

  read(inner: XmlElement | undefined): void {
    read(inner, this.script, this.pieces, this.layout)
  }

  readChild(name: string): void {
    this.read(childElement(this.element, name))
  }

  readRows(name: string, end: string): void {
    for (const [index, row] of childrenNamed(this.element, name).entries()) {
      if (index > 0) this.add(end)
      this.read(row)
    }
  }

  /** Puts the child in brackets unless it is a single letter. */
  readGrouped(name: string): void {
    const from = this.pieces.length
    this.readChild(name)
    const text = this.pieces.slice(from).map(piece => piece.text)
    if (!severalLetters.test(text.join(''))) return
    this.pieces.splice(from, 0, this.#sign('('))
    this.add(')')
  }

  readIndex(name: string, kind: 'super' | 'sub'): void {
    const index = childElement(this.element, name)
    if (!this.script) {
      read(index, kind, this.pieces, undefined)
      return
    }
    // Texts have one level of indices, and this one stands in another.
    const inner: EquationPiece[] = []
    read(index, this.script, inner, undefined)
    for (const piece of innerIndex(inner, kind)) this.pieces.push(piece)
  }

  readIndices(): void {
    this.readIndex('m:sub', 'sub')
    this.readIndex('m:sup', 'super')
  }

  /** `text` is what stands for the drawing where there can be none. */
  draw(box: EquationBox, text: XmlElement = this.element): void {
    const instead = () => equationText(text)
    this.pieces.push({ text: '', script: this.script, look: this.#look, drawn: { box, instead } })
  }
}

function read(
  element: XmlElement | undefined,
  script: EquationPiece['script'],
  pieces: EquationPiece[],
  layout: PartLayout | undefined,
): void {
  if (!element || isUnseen(element)) return
  const part = new TextPart(element, script, pieces, layout)
  if (layout && isBuilt(element)) part.draw(layout.layOut(element))
  else (readers.get(element.name) ?? readAll)(part)
}

type Reader = (part: TextPart) => void

const readAll: Reader = part => {
  for (const child of elements(part.element)) part.read(child)
}

const readRun: Reader = ({ element, script, pieces }) => {
  for (const piece of runPieces(element, script)) pieces.push(piece)
}

const readNothing: Reader = () => {}

/** By the element's name. Of all other elements, the children are read. */
const readers: ReadonlyMap<string, Reader> = new Map<string, Reader>([
  ['m:oMathPara', part => part.readRows('m:oMath', '\n')],
  ['m:r', readRun],
  ['w:r', readRun],
  ['w:del', readNothing],
  ['w:moveFrom', readNothing],
  ['m:eqArr', readArray],
  ['m:m', part => part.readRows('m:mr', betweenRows)],
  ['m:mr', part => part.readRows('m:e', betweenCells)],
  ['m:func', readFunction],
  ['m:acc', readAccent],
  ['m:limLow', part => readLimit(part, 'sub')],
  ['m:limUpp', part => readLimit(part, 'super')],
  ['m:f', readFraction],
  ['m:rad', readRoot],
  ['m:sSup', readWithIndices],
  ['m:sSub', readWithIndices],
  ['m:sSubSup', readWithIndices],
  ['m:sPre', readAfterIndices],
  ['m:nary', readLargeSign],
  ['m:d', readBrackets],
])

function readArray(part: TextPart): void {
  const { element, pieces, layout } = part
  const lines = arrayRows(element)
  const isPlain = lines.every(({ cells, number }) => cells.length === 1 && !number)
  if (layout && (pieces.length > 0 || !isPlain)) {
    part.draw(layout.layOut(element))
    return
  }
  const end = pieces.length === 0 ? '\n' : betweenRows
  for (const [index, { cells, number }] of lines.entries()) {
    if (index > 0) part.add(end)
    for (const cell of cells) part.read(cell)
    if (!number) continue
    part.add(beforeNumber)
    part.read(number)
  }
}

function readFunction(part: TextPart): void {
  if (needsSpace(letterBefore(part.pieces.at(-1)))) part.add(thinSpace)
  part.readChild('m:fName')
  const { pieces } = part
  const at = pieces.length
  part.add(narrowRoom)
  part.readChild('m:e')
  // An "f" or "j" leans back over a narrow space, so it gets a wider one.
  const space = pieces[at]
  if (space && /^[fj]/.test(pieces[at + 1]?.text ?? '')) pieces[at] = { ...space, text: widerRoom }
}

function readAccent(part: TextPart): void {
  const { element, pieces } = part
  const from = pieces.length
  part.readChild('m:e')
  const letter = pieces.length > from ? pieces.pop()! : undefined
  if (letter) pieces.push({ ...letter, text: letter.text + accentOf(element) })
}

function readLimit(part: TextPart, kind: 'super' | 'sub'): void {
  part.readChild('m:e')
  part.readIndex('m:lim', kind)
}

function readFraction(part: TextPart): void {
  if (fractionKind(part.element) === 'noBar') {
    part.readChild('m:num')
    part.add(betweenRows)
    part.readChild('m:den')
    return
  }
  part.readGrouped('m:num')
  part.add('/')
  part.readGrouped('m:den')
}

function readRoot(part: TextPart): void {
  part.readIndex('m:deg', 'super')
  part.add('√')
  part.readGrouped('m:e')
}

function readWithIndices(part: TextPart): void {
  const { element, pieces, layout } = part
  const from = pieces.length
  part.readChild('m:e')
  const isPlain = !childElement(element, 'm:sub') && pieces.slice(from).every(({ drawn }) => !drawn)
  const sup = childElement(element, 'm:sup')
  if (isPlain && sup && isPrimes(sup)) {
    part.add(hair)
    part.read(sup)
    return
  }
  if (!layout) {
    part.readIndices()
    return
  }
  const box = layout.layOutIndices(element, extentOf(pieces.slice(from)))
  part.draw(box, withoutBase(element))
}

function readAfterIndices(part: TextPart): void {
  part.readIndices()
  part.readChild('m:e')
}

function readLargeSign(part: TextPart): void {
  const { element, layout } = part
  if (layout) part.draw(layout.layOutSign(element), withoutBase(element))
  else {
    part.add(propertyOf(element, 'm:chr') ?? '∫')
    part.readIndices()
    part.add(thinSpace)
  }
  part.readChild('m:e')
}

/** Words that a formula has for one thing, as in "(AES Key)". Programs only end lines at its signs. */
const severalWords = /\p{L} +\p{L}/u
/** Longer ones would run out of a narrow text, and may be sentences. */
const mostInName = 30

function isName(pieces: readonly EquationPiece[]): boolean {
  if (pieces.some(({ drawn, look }) => drawn || look.slant === undefined)) return false
  const text = pieces.map(piece => piece.text).join('')
  return text.length <= mostInName && severalWords.test(text)
}

/** The brackets are as high as what is drawn between them. */
function readBrackets(part: TextPart): void {
  const { element, pieces, layout } = part
  const signs: number[] = []
  const addSign = (name: string, usual: string) => {
    signs.push(pieces.length)
    part.add(propertyOf(element, name) ?? usual)
  }
  const from = pieces.length
  addSign('m:begChr', '(')
  for (const [index, inner] of childrenNamed(element, 'm:e').entries()) {
    if (index > 0) addSign('m:sepChr', '|')
    part.read(inner)
  }
  addSign('m:endChr', ')')
  const inside = pieces.slice(from)
  if (layout && isName(inside)) {
    pieces.length = from
    part.draw(layout.layOut(element))
    return
  }
  if (!layout || !inside.some(({ drawn }) => drawn)) return
  const extent = extentOf(inside)
  for (const at of signs) {
    const piece = pieces[at]!
    const box = layout.layOutBracket(piece.text, extent, piece.look)
    if (box) pieces[at] = { ...piece, text: '', drawn: { box, instead: () => [piece] } }
  }
}

/** An empty box as high as the drawn pieces. */
function extentOf(pieces: readonly EquationPiece[]): EquationBox {
  return boxAround(pieces.flatMap(({ drawn }) => (drawn ? [{ box: drawn.box, x: 0, y: 0 }] : [])))
}

function withoutBase(element: XmlElement): XmlElement {
  return { ...element, children: elements(element).filter(({ name }) => name !== 'm:e') }
}
