import {
  childElement,
  childrenNamed,
  elements,
  isElement,
  type XmlElement,
} from '../xml/xml-element.ts'
import { arrayRows } from './array-rows.ts'
import { boxAround, type EquationBox } from './equation-box.ts'
import type { EquationLayout } from './equation-layout.ts'
import {
  accentOf,
  type EquationPiece,
  fractionKind,
  isUnseen,
  letterBefore,
  needsSpace,
  propertyOf,
  runPieces,
  signLike,
  signLook,
  withRoom,
} from './equation-pieces.ts'

/**
 * An equation in lines of text. What stands above each other is drawn by `layout`; without one, fractions have
 * a stroke, roots their sign and brackets, and the rows of matrices follow each other.
 */
export function equationText(equation: XmlElement, layout?: EquationLayout): EquationPiece[] {
  if (layout && isEndless(equation)) return plainLines(equation)
  const all: EquationPiece[] = []
  read(equation, undefined, all, layout)
  const pieces = all.filter(({ text, drawn }) => text !== '' || drawn)
  return pieces
    .map((piece, index) => withRoom(piece, letterBefore(pieces[index - 1])))
    .map(joinToDrawn)
}

/** Letters and parts: more than a page holds. */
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

/** Without a look for each sign. */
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

/** Lines end between drawings and letters, but not in the middle of a term. */
function joinToDrawn(
  piece: EquationPiece,
  index: number,
  pieces: readonly EquationPiece[],
): EquationPiece {
  const before = pieces[index - 1]?.drawn && /^\S/.test(piece.text) ? wordJoiner : ''
  const after = pieces[index + 1]?.drawn && /\S$/.test(piece.text) ? wordJoiner : ''
  return before || after ? { ...piece, text: before + piece.text + after } : piece
}

const wordJoiner = '\u2060'

/** Between an equation and its number, which would stand at the margin. */
const beforeNumber = '\u2003\u2003'

/** What is drawn as a whole wherever it stands. */
const builtElements = new Set([
  'm:rad',
  'm:limLow',
  'm:limUpp',
  'm:sPre',
  'm:m',
  'm:bar',
  'm:borderBox',
  'm:groupChr',
])

function isBuilt(element: XmlElement): boolean {
  const kind = element.name === 'm:f' ? fractionKind(element) : undefined
  return kind === 'bar' || kind === 'noBar' || builtElements.has(element.name)
}

function read(
  element: XmlElement | undefined,
  script: EquationPiece['script'],
  pieces: EquationPiece[],
  layout: EquationLayout | undefined,
): void {
  if (!element || isUnseen(element)) return
  const look = signLook(element)
  const add = (text: string) => pieces.push({ text, script, look })
  const part = (name: string, as = script) => read(childElement(element, name), as, pieces, layout)
  const grouped = (name: string) => {
    const from = pieces.length
    part(name)
    const length = pieces.slice(from).reduce((sum, piece) => sum + piece.text.length, 0)
    if (length < 2) return
    add(')')
    pieces.splice(from, 0, { ...pieces.at(-1)!, text: '(' })
  }
  const index = (name: string, kind: 'super' | 'sub') => {
    if (!script) {
      read(childElement(element, name), kind, pieces, undefined)
      return
    }
    const inner: EquationPiece[] = []
    read(childElement(element, name), script, inner, undefined)
    for (const piece of innerIndex(inner, kind)) pieces.push(piece)
  }
  const indices = () => {
    index('m:sub', 'sub')
    index('m:sup', 'super')
  }
  const rows = (name: string, end: string) =>
    childrenNamed(element, name).forEach((row, index) => {
      if (index > 0) add(end)
      read(row, script, pieces, layout)
    })
  const draw = (box: EquationBox, instead: () => readonly EquationPiece[]) => {
    pieces.push({ text: '', script, look, drawn: { box, instead } })
  }
  if (layout && isBuilt(element)) {
    draw(layout.layOut(element), () => equationText(element))
    return
  }
  switch (element.name) {
    case 'm:oMathPara':
      rows('m:oMath', '\n')
      return
    case 'm:r':
    case 'w:r':
      for (const piece of runPieces(element, script)) pieces.push(piece)
      return
    case 'm:eqArr': {
      const lines = arrayRows(element)
      const isPlain = lines.every(({ cells, number }) => cells.length === 1 && !number)
      if (layout && (pieces.length > 0 || !isPlain)) {
        draw(layout.layOut(element), () => equationText(element))
        return
      }
      const end = pieces.length === 0 ? '\n' : ';\u2002'
      lines.forEach(({ cells, number }, index) => {
        if (index > 0) add(end)
        for (const cell of cells) read(cell, script, pieces, layout)
        if (!number) return
        add(beforeNumber)
        read(number, script, pieces, layout)
      })
      return
    }
    case 'm:m':
      rows('m:mr', ';\u2002')
      return
    case 'm:mr':
      rows('m:e', '\u2002')
      return
    case 'm:func':
      if (needsSpace(letterBefore(pieces.at(-1)))) add('\u2009')
      part('m:fName')
      add('\u2009')
      part('m:e')
      return
    case 'm:acc': {
      const box = layout?.layOut(element)
      if (box?.parts) {
        draw(box, () => equationText(element))
        return
      }
      const from = pieces.length
      part('m:e')
      const letter = pieces.length > from ? pieces.pop()! : undefined
      if (letter) pieces.push({ ...letter, text: letter.text + accentOf(element) })
      return
    }
    case 'm:limLow':
      part('m:e')
      index('m:lim', 'sub')
      return
    case 'm:limUpp':
      part('m:e')
      index('m:lim', 'super')
      return
    case 'm:f':
      if (fractionKind(element) === 'noBar') {
        part('m:num')
        add(';\u2002')
        part('m:den')
        return
      }
      grouped('m:num')
      add('/')
      grouped('m:den')
      return
    case 'm:rad':
      index('m:deg', 'super')
      add('√')
      grouped('m:e')
      return
    case 'm:sSup':
    case 'm:sSub':
    case 'm:sSubSup': {
      const from = pieces.length
      part('m:e')
      if (layout) {
        const box = layout.layOutIndices(element, extentOf(pieces.slice(from)))
        draw(box, () => equationText(withoutBase(element)))
      } else indices()
      return
    }
    case 'm:sPre':
      indices()
      part('m:e')
      return
    case 'm:nary':
      if (layout) draw(layout.layOutSign(element), () => equationText(withoutBase(element)))
      else {
        add(propertyOf(element, 'm:chr') ?? '∫')
        indices()
        add('\u2009')
      }
      part('m:e')
      return
    case 'm:d': {
      const sign = (name: string, usual: string) => propertyOf(element, name) ?? usual
      const signs: number[] = []
      const addSign = (text: string) => signs.push(add(text) - 1)
      const from = pieces.length
      addSign(sign('m:begChr', '('))
      childrenNamed(element, 'm:e').forEach((inner, index) => {
        if (index > 0) addSign(sign('m:sepChr', '|'))
        read(inner, script, pieces, layout)
      })
      addSign(sign('m:endChr', ')'))
      const inside = pieces.slice(from)
      if (!layout || !inside.some(({ drawn }) => drawn)) return
      const extent = extentOf(inside)
      for (const at of signs) {
        const piece = pieces[at]!
        const box = layout.layOutBracket(piece.text, extent, piece.look)
        if (box) pieces[at] = { ...piece, text: '', drawn: { box, instead: () => [piece] } }
      }
      return
    }
    case 'w:del':
    case 'w:moveFrom':
      return
    default:
      for (const child of elements(element)) read(child, script, pieces, layout)
  }
}

/** How far what is drawn reaches. */
function extentOf(pieces: readonly EquationPiece[]): EquationBox {
  return boxAround(pieces.flatMap(({ drawn }) => (drawn ? [{ box: drawn.box, x: 0, y: 0 }] : [])))
}

function withoutBase(element: XmlElement): XmlElement {
  return { ...element, children: elements(element).filter(({ name }) => name !== 'm:e') }
}

const indexSigns = {
  super: signMap('0123456789+\u2212=()in', '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁼⁽⁾ⁱⁿ'),
  sub: signMap('0123456789+\u2212=()aehijklmnoprstuvx', '₀₁₂₃₄₅₆₇₈₉₊₋₌₍₎ₐₑₕᵢⱼₖₗₘₙₒₚᵣₛₜᵤᵥₓ'),
}

function signMap(plain: string, raised: string): ReadonlyMap<string, string> {
  const signs = Array.from(raised)
  return new Map(Array.from(plain, (sign, at) => [sign, signs[at]!]))
}

/** The index of an index: text has one level of them, so it is written in small signs, or after "^" or "_". */
function innerIndex(pieces: readonly EquationPiece[], kind: 'super' | 'sub'): EquationPiece[] {
  const signs = indexSigns[kind]
  const text = pieces.map(piece => piece.text).join('')
  const [first] = pieces
  if (!first || text === '') return []
  if (Array.from(text).every(sign => signs.has(sign))) {
    return pieces.map(piece => ({
      ...piece,
      text: Array.from(piece.text, sign => signs.get(sign)).join(''),
    }))
  }
  const sign = (text: string) => ({ ...first, text, look: signLike(first.look) })
  const caret = kind === 'super' ? '^' : '_'
  return text.length === 1 ? [sign(caret), ...pieces] : [sign(`${caret}(`), ...pieces, sign(')')]
}
