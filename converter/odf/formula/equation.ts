import { joiningAccents } from '../../equations/accent-signs.ts'
import { fullSize } from '../../equations/full-size.ts'
import { makeElement } from '../../xml/make-element.ts'
import { elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { areApart, gap } from './gaps.ts'

type Structure = readonly [name: string, ...parts: string[]]

/** What each part of a formula becomes, by the order of its children. */
const structures: ReadonlyMap<string, Structure> = new Map([
  ['math:mfrac', ['m:f', 'm:num', 'm:den']],
  ['math:mroot', ['m:rad', 'm:e', 'm:deg']],
  ['math:msup', ['m:sSup', 'm:e', 'm:sup']],
  ['math:msub', ['m:sSub', 'm:e', 'm:sub']],
  ['math:msubsup', ['m:sSubSup', 'm:e', 'm:sub', 'm:sup']],
  // No element of modern formulas has one part above and another below, so these stand beside the letter.
  ['math:munderover', ['m:sSubSup', 'm:e', 'm:sub', 'm:sup']],
  ['math:munder', ['m:limLow', 'm:e', 'm:lim']],
  ['math:mover', ['m:limUpp', 'm:e', 'm:lim']],
])

/** What modern formulas call the parts that follow a large sign such as ∑, in their order. */
const limits: ReadonlyMap<string, readonly string[]> = new Map([
  ['math:munderover', ['m:sub', 'm:sup']],
  ['math:msubsup', ['m:sub', 'm:sup']],
  ['math:munder', ['m:sub']],
  ['math:msub', ['m:sub']],
  ['math:mover', ['m:sup']],
  ['math:msup', ['m:sup']],
])

const joiningMark = /^\p{Mn}$/u

/** Writes a formula (`math:math`) as modern documents have them (`m:oMath`). */
export function makeEquation(formula: XmlElement): XmlElement {
  const isSmall = formula.attributes.display === 'inline'
  return makeElement('m:oMath', isSmall ? {} : { [fullSize]: 1 }, writeAll(formula))
}

function writeAll(parent: XmlElement): XmlElement[] {
  return elements(parent).flatMap((child, at, all) => {
    const isApart = at > 0 && areApart(all[at - 1]!, child)
    return [...(isApart ? [gap()] : []), ...write(child)]
  })
}

function write(element: XmlElement): XmlElement[] {
  const marked = writeMarked(element) ?? writeLargeSign(element)
  if (marked) return [marked]
  const structure = structures.get(element.name)
  if (structure) return [writeStructure(element, structure)]
  const writeOwn = writers.get(element.name) ?? writeAll
  return writeOwn(element)
}

function writeStructure(element: XmlElement, [whole, ...parts]: Structure): XmlElement {
  const children = elements(element)
  return makeElement(
    whole,
    {},
    parts.map((part, at) => makeElement(part, {}, children[at] ? write(children[at]) : [])),
  )
}

type Writer = (element: XmlElement) => XmlElement[]

/** Puts all that an element holds into one of this name. */
const writeAs =
  (name: string): Writer =>
  element => [makeElement(name, {}, writeAll(element))]

const writeNothing: Writer = () => []

/** Of other elements only their children are written. */
const writers: ReadonlyMap<string, Writer> = new Map([
  ['math:mi', writeSign],
  ['math:mn', writeSign],
  ['math:mo', writeSign],
  ['math:mtext', writeWords],
  ['math:msqrt', root => [makeElement('m:rad', {}, writeAs('m:e')(root))]],
  ['math:mfenced', writeFenced],
  ['math:mrow', writeRow],
  ['math:mmultiscripts', writeIndicesAround],
  ['math:mtable', writeTable],
  ['math:mtr', writeAs('m:mr')],
  ['math:mtd', writeAs('m:e')],
  // The same formula once more, as its author typed it or as other programs read it.
  ['math:annotation', writeNothing],
  ['math:annotation-xml', writeNothing],
  ['math:mphantom', writeNothing],
])

function writeSign(element: XmlElement): XmlElement[] {
  const { attributes } = element
  const text = ownText(element).trim()
  // Single letters are italic, names such as "sin" aren't.
  const usual = Array.from(text).length > 1 ? 'normal' : undefined
  const given = attributes.mathvariant ?? attributes['math:fontstyle']
  const isUpright = (given ?? usual) === 'normal'
  const look = isUpright ? makeElement('m:rPr', {}, [property('m:sty', 'p')]) : undefined
  return [makeElement('m:r', {}, [look, makeElement('m:t', {}, [text])])]
}

function writeWords(element: XmlElement): XmlElement[] {
  const ordinary = makeElement('m:rPr', {}, [makeElement('m:nor')])
  return [makeElement('m:r', {}, [ordinary, makeElement('m:t', {}, [ownText(element)])])]
}

/** Between several parts stands a sign of its own for each gap, of which the last one goes on. */
function writeFenced(element: XmlElement): XmlElement[] {
  const { open = '(', close = ')', separators = ',' } = element.attributes
  const signs = Array.from(separators.replace(/\s+/g, ''))
  const children = elements(element).flatMap((part, at) => {
    const sign = at > 0 && (signs[at - 1] ?? signs.at(-1))
    return sign ? [makeElement('math:mo', {}, [sign]), part] : [part]
  })
  return [enclose(writeAll({ ...element, children }), open, close)]
}

/** Programs put some lines into a table of their own, where they would be drawn smaller. */
function writeTable(element: XmlElement): XmlElement[] {
  const cells = elements(element).flatMap(elements)
  return cells.length === 1 ? writeAll(cells[0]!) : writeAs('m:m')(element)
}

/** Indices at one side of a letter. Each pair is written around those before it, and thousands would be too deep to read. */
const mostIndices = 20

/** Pairs of indices, those below first; what follows `mprescripts` stands before the base. */
function writeIndicesAround(element: XmlElement): XmlElement[] {
  const [base, ...indices] = elements(element)
  const middle = indices.findIndex(({ name }) => name === 'math:mprescripts')
  const [after, before] =
    middle < 0 ? [indices, []] : [indices.slice(0, middle), indices.slice(middle + 1)]
  let content = base ? write(base) : []
  const add = (name: string, pairs: readonly XmlElement[]) => {
    for (let at = 0; at < Math.min(pairs.length, mostIndices); at += 2) {
      const [sub, sup] = [pairs[at]!, pairs[at + 1]]
      const parts = [
        makeElement('m:sub', {}, write(sub)),
        makeElement('m:sup', {}, sup ? write(sup) : []),
        makeElement('m:e', {}, content),
      ]
      content = [makeElement(name, {}, parts)]
    }
  }
  add('m:sSubSup', after)
  add('m:sPre', before)
  return content
}

/** Brackets at both ends of a row grow with what stands between them. */
function writeRow(element: XmlElement): XmlElement[] {
  const children = elements(element)
  const open = tallSign(children[0], 'prefix')
  const close = tallSign(children.at(-1), 'postfix')
  if (open === undefined && close === undefined) return writeAll(element)
  const from = open === undefined ? 0 : 1
  const to = close === undefined ? children.length : -1
  const inside = { ...element, children: children.slice(from, to) }
  return [enclose(writeAll(inside), open, close)]
}

const property = (name: string, value: string) => makeElement(name, { 'm:val': value })

const largeSign = /^[∏∐∑∫-∳⋀⋁⋂⋃]$/

/** A sum, product or integral with what it runs over. What follows belongs to it, but stands beside it anyway. */
function writeLargeSign(element: XmlElement): XmlElement | undefined {
  const places = limits.get(element.name)
  const [base, ...others] = elements(element)
  const sign = places && base ? ownText(base).trim() : ''
  if (!places || !largeSign.test(sign)) return undefined
  // `msub`, `msup` and `msubsup` have their parts beside the sign, the others below and above it.
  const isBeside = element.name.startsWith('math:msu')
  const place = property('m:limLoc', isBeside ? 'subSup' : 'undOvr')
  const parts = places.map((part, at) => {
    return makeElement(part, {}, others[at] ? write(others[at]) : [])
  })
  return makeElement('m:nary', {}, [
    makeElement('m:naryPr', {}, [property('m:chr', sign), place]),
    ...parts,
  ])
}

/** A letter with its accent, or a part with a brace above or below it. */
function writeMarked(element: XmlElement): XmlElement | undefined {
  const isAbove = element.name === 'math:mover'
  if (!isAbove && element.name !== 'math:munder') return undefined
  const [base, mark] = elements(element)
  const sign = mark ? ownText(mark).trim() : ''
  const content = () => makeElement('m:e', {}, base ? write(base) : [])
  const accent = isAbove ? (joiningAccents.get(sign) ?? joiningMark.exec(sign)?.[0]) : undefined
  if (accent) {
    return makeElement('m:acc', {}, [
      makeElement('m:accPr', {}, [property('m:chr', accent)]),
      content(),
    ])
  }
  if (sign !== '⏞' && sign !== '⏟') return undefined
  const place = property('m:pos', isAbove ? 'top' : 'bot')
  return makeElement('m:groupChr', {}, [
    makeElement('m:groupChrPr', {}, [property('m:chr', sign), place]),
    content(),
  ])
}

/** A bracket as high as what stands beside it in its row. */
function tallSign(sign: XmlElement | undefined, form: string): string | undefined {
  const isTall = sign?.attributes.stretchy === 'true' && sign.attributes.form === form
  return isTall ? ownText(sign).trim() : undefined
}

function enclose(content: readonly XmlElement[], open = '', close = ''): XmlElement {
  const signs = makeElement('m:dPr', {}, [property('m:begChr', open), property('m:endChr', close)])
  return makeElement('m:d', {}, [signs, makeElement('m:e', {}, content)])
}
