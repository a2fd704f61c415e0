import {
  childElement,
  childrenNamed,
  descendant,
  elements,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'

export interface EquationPiece {
  /** "\n" ends the line */
  readonly text: string
  readonly script: 'super' | 'sub' | undefined
  /** as of a run of text (`w:rPr`) */
  readonly properties: XmlElement
  /** stands in place of a text */
  readonly matrix?: EquationMatrix
}

export interface EquationMatrix {
  readonly rows: readonly (readonly (readonly EquationPiece[])[])[]
  /** the signs around it; empty for none */
  readonly open: string
  readonly close: string
  /** Its cells stand in the middle of their columns, not at the left. */
  readonly isCentred: boolean
}

/**
 * An equation in lines of text: fractions with a stroke, roots with their sign, indices raised and lowered.
 * Where matrices can't be drawn, their rows follow each other.
 */
export function equationText(equation: XmlElement, drawsMatrices = false): EquationPiece[] {
  const pieces: EquationPiece[] = []
  read(equation, undefined, pieces, !drawsMatrices)
  return pieces.map((piece, index) => withRoom(piece, pieces[index - 1]))
}

const mostRows = 40

/** Undefined for one that has to be written as text. */
function readMatrix(
  element: XmlElement | undefined,
  open: string,
  close: string,
): EquationPiece | undefined {
  const parts = element ? rowsOf(element) : []
  if (parts.length < 2 || parts.length > mostRows) return undefined
  const rows = parts.map(row => row.map(cell => equationText(cell)))
  const matrix: EquationMatrix = { rows, open, close, isCentred: element?.name !== 'm:eqArr' }
  return { text: '', script: undefined, properties: noProperties, matrix }
}

/** What stands in a matrix, as text. */
export function matrixText({ rows, open, close }: EquationMatrix): EquationPiece[] {
  const sign = (text: string): EquationPiece => {
    return { text, script: undefined, properties: signProperties() }
  }
  const cells = rows.flatMap((row, rowAt) =>
    row.flatMap((cell, at) => [
      ...(rowAt + at > 0 ? [sign(at > 0 ? '\u2002' : ';\u2002')] : []),
      ...cell,
    ]),
  )
  return [sign(open), ...cells, sign(close)].filter(({ text, matrix }) => text || matrix)
}

/** The cells of what stands in rows: matrices, arrays, and fractions without a stroke, such as "n over k". */
function rowsOf(element: XmlElement): XmlElement[][] {
  if (element.name === 'm:m') {
    return childrenNamed(element, 'm:mr').map(row => childrenNamed(row, 'm:e'))
  }
  if (element.name === 'm:eqArr') return childrenNamed(element, 'm:e').map(row => [row])
  if (!isStack(element)) return []
  return ['m:num', 'm:den'].map(name => childrenNamed(element, name))
}

function isStack(element: XmlElement): boolean {
  const type = descendant(element, 'm:fPr', 'm:type')
  return element.name === 'm:f' && type?.attributes['m:val'] === 'noBar'
}

/**
 * Signs between two sides of a formula; those of relations, and of sums and products. Long rows of spaces before
 * them are looked at once, from their beginning.
 */
const signs = /(?:(?<!\s)\s+)?([=<>≤≥≠≈≡≅∼∝→⇒⇔∈∉⊂⊆+\u2212±∓×÷])\s*/gu

/** Files keep no spaces: office programs leave room around signs, but not before a number or in an index. */
function withRoom(piece: EquationPiece, before: EquationPiece | undefined): EquationPiece {
  if (piece.script || piece.matrix) return piece
  const text = piece.text.replace(signs, (_all, sign: string, at: number) => {
    const left = at > 0 ? piece.text[at - 1]! : (before?.text.at(-1) ?? '')
    const isOwnSign = /^[+\u2212±∓]$/.test(sign) && /^$|[([{|,;=<>≤≥/\s\u2002]/.test(left)
    return isOwnSign ? sign : `\u2005${sign}\u2005`
  })
  return text === piece.text ? piece : { ...piece, text }
}

function read(
  element: XmlElement | undefined,
  script: EquationPiece['script'],
  pieces: EquationPiece[],
  isFlat: boolean,
): void {
  if (!element) return
  const properties = childElement(element, `${element.name}Pr`)
  const look = descendant(properties, 'm:ctrlPr', 'w:rPr')
  const add = (text: string) => pieces.push({ text, script, properties: signProperties(look) })
  const part = (name: string, as = script) => read(childElement(element, name), as, pieces, isFlat)
  const grouped = (name: string) => {
    const from = pieces.length
    part(name)
    const length = pieces.slice(from).reduce((sum, piece) => sum + piece.text.length, 0)
    if (length < 2) return
    add(')')
    pieces.splice(from, 0, { ...pieces.at(-1)!, text: '(' })
  }
  const index = (name: string, kind: 'super' | 'sub') => {
    if (!script) return part(name, kind)
    const inner: EquationPiece[] = []
    read(childElement(element, name), script, inner, true)
    pieces.push(...innerIndex(inner, kind))
  }
  const rows = (name: string, end: string) =>
    childrenNamed(element, name).forEach((row, index) => {
      if (index > 0) add(end)
      read(row, script, pieces, isFlat)
    })
  switch (element.name) {
    case 'm:oMathPara':
      rows('m:oMath', '\n')
      return
    case 'm:r':
    case 'w:r':
      readRun(element, script, pieces)
      return
    case 'm:eqArr':
      rows('m:e', pieces.length === 0 ? '\n' : ';\u2002')
      return
    case 'm:m': {
      const matrix = isFlat ? undefined : readMatrix(element, '', '')
      if (matrix) pieces.push(matrix)
      else rows('m:mr', ';\u2002')
      return
    }
    case 'm:mr':
      rows('m:e', '\u2002')
      return
    case 'm:func':
      part('m:fName')
      add('\u2009')
      part('m:e')
      return
    case 'm:acc':
      part('m:e')
      add(childElement(properties, 'm:chr')?.attributes['m:val'] ?? '\u0302')
      return
    case 'm:limLow':
      part('m:e')
      index('m:lim', 'sub')
      return
    case 'm:limUpp':
      part('m:e')
      index('m:lim', 'super')
      return
    case 'm:f':
      if (isStack(element)) {
        const matrix = isFlat ? undefined : readMatrix(element, '', '')
        if (matrix) pieces.push(matrix)
        else {
          part('m:num')
          add(';\u2002')
          part('m:den')
        }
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
    case 'm:sSubSup':
    case 'm:sPre':
      if (element.name !== 'm:sPre') part('m:e')
      index('m:sub', 'sub')
      index('m:sup', 'super')
      if (element.name === 'm:sPre') part('m:e')
      return
    case 'm:nary':
      add(childElement(properties, 'm:chr')?.attributes['m:val'] ?? '∫')
      index('m:sub', 'sub')
      index('m:sup', 'super')
      part('m:e')
      return
    case 'm:d': {
      const sign = (name: string, usual: string) =>
        childElement(properties, name)?.attributes['m:val'] ?? usual
      const parts = childrenNamed(element, 'm:e')
      const inside = parts.flatMap(elements).filter(({ name }) => name !== 'm:ctrlPr')
      const only = isFlat || inside.length > 1 ? undefined : inside[0]
      const matrix = readMatrix(only, sign('m:begChr', '('), sign('m:endChr', ')'))
      if (matrix) {
        pieces.push(matrix)
        return
      }
      add(sign('m:begChr', '('))
      parts.forEach((inner, index) => {
        if (index > 0) add(sign('m:sepChr', '|'))
        read(inner, script, pieces, isFlat)
      })
      add(sign('m:endChr', ')'))
      return
    }
    case 'w:del':
      return
    default:
      for (const child of elements(element)) read(child, script, pieces, isFlat)
  }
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
  const sign = (text: string) => ({ ...first, text, properties: signProperties(first.properties) })
  const caret = kind === 'super' ? '^' : '_'
  return text.length === 1 ? [sign(caret), ...pieces] : [sign(`${caret}(`), ...pieces, sign(')')]
}

/** Letters lean, but for the names of functions and for ordinary text; numbers and signs stand upright. */
function readRun(run: XmlElement, script: EquationPiece['script'], pieces: EquationPiece[]): void {
  const own = childElement(run, 'w:rPr')
  const kind = childElement(run, 'm:rPr')
  const isOrdinary = run.name === 'w:r' || childElement(kind, 'm:nor') !== undefined
  const isUpright = /^[pb]$/.test(childElement(kind, 'm:sty')?.attributes['m:val'] ?? '')
  for (const child of elements(run)) {
    if (child.name === 'w:br') pieces.push({ text: '\n', script, properties: signProperties(own) })
    if (child.name !== 'm:t' && child.name !== 'w:t') continue
    if (isOrdinary) {
      pieces.push({ text: ownText(child), script, properties: own ?? noProperties })
      continue
    }
    // "&" is where the rows of an array line up.
    const text = ownText(child).replaceAll('&', '').replaceAll('-', '\u2212')
    for (const [part] of text.matchAll(/\p{L}+|\P{L}+/gu)) {
      const leans = !isUpright && /^\p{L}/u.test(part)
      const properties = leans ? letterProperties(own) : signProperties(own)
      pieces.push({ text: part, script, properties })
    }
  }
}

const noProperties: XmlElement = { name: 'w:rPr', attributes: {}, children: [] }

/** Fonts made for formulas have lines several times as high as their letters. */
const serif: XmlElement = {
  name: 'w:rFonts',
  attributes: { 'w:ascii': 'Cambria', 'w:hAnsi': 'Cambria' },
  children: [],
}
const upright: XmlElement = { name: 'w:i', attributes: { 'w:val': '0' }, children: [] }
const italic: XmlElement = { name: 'w:i', attributes: {}, children: [] }

const signProperties = (own = noProperties) => withLook(own, upright)
const letterProperties = (own = noProperties) => withLook(own, italic)

function withLook(own: XmlElement, slope: XmlElement): XmlElement {
  const others = elements(own).filter(({ name }) => name !== 'w:rFonts' && name !== 'w:i')
  return { ...own, children: [...others, serif, slope] }
}
