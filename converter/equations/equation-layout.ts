import { childElement, childrenNamed, elements, type XmlElement } from '../xml/xml-element.ts'
import { accentOf } from './accent-signs.ts'
import { letterWithAccent, wideAccent } from './accents.ts'
import { arrayRows } from './array-rows.ts'
import { bracketBox, lyingBrace } from './brackets.ts'
import { alignedColumns, cellGrid, leftColumn, matrixColumns, placeOf } from './cell-grid.ts'
import {
  beside,
  boxAround,
  type EquationBox,
  type EquationLook,
  emptyBox,
  leanBack,
  signBox,
  tallText,
  textAscent,
  textBox,
  textDescent,
} from './equation-box.ts'
import { type EquationPiece, type PieceLook, signLook } from './equation-pieces.ts'
import { equationText } from './equation-text.ts'
import { framedBox } from './framed-box.ts'
import { canGrowLong, longArrow } from './long-arrows.ts'
import { fractionKind, hasOn, isPrimes, isUnseen, propertyOf, signsOf } from './part-properties.ts'
import { type PartSize, smaller } from './part-size.ts'
import {
  centred,
  fraction,
  overstrike,
  root,
  withIndices,
  withLimits,
  withLine,
  withoutFeet,
  withoutMarks,
} from './place-parts.ts'
import {
  drawnLetter,
  letterAfter,
  letterBefore,
  needsSpace,
  withRoom,
} from './room-around-signs.ts'
import { runPieces } from './run-pieces.ts'

/** The look of a text that is drawn at `scale` of its size. */
export type LookOf = (look: PieceLook, scale: number) => EquationLook

/** Parts that lie deeper are written as text. */
const mostLevels = 12

/** The size of signs in a line of their own, and of all within a text (`inText`); in terms of the text's size */
const signSize = { sum: 1.5, integral: 1.7, inText: 1.15 } as const
/** the least height of such signs in a line of their own, in terms of the text's size */
const leastSign = 1.4
/** A sign that would have to grow further is meant to be low, as dots are. */
const mostGrowth = 2

/** room before primes, as italic letters lean towards them; in terms of the text's size */
const beforePrimes = 0.08

/** how far the upper part of a fraction with a slanted stroke is raised, in terms of the text's size */
const skewedRise = 0.3

/** An arrow in a line with words above or below it, in terms of the text's size */
const leastArrow = 1.4
const arrowHead = 0.26
const arrowRoom = 0.25

/** The least distance between the baselines of a fraction's parts and that of its line, in terms of the text's size. */
const displayBaselines = 0.68

/** room behind a sum or integral, in terms of the text's size */
const roomBehindSign = 0.2
/** the width of a thin space, in terms of the text's size */
const thinSpace = 0.17

/** Lays out parts of equations as people write them: fractions one above the other, roots under their line. */
export class EquationLayout {
  readonly #lookOf: LookOf
  readonly #lineWidth: number | undefined
  readonly #size: PartSize

  /** An equation that has a line to itself is told how wide that is: its number stands at the end. */
  constructor(lookOf: LookOf, isDisplay: boolean, lineWidth?: number) {
    this.#lookOf = lookOf
    this.#lineWidth = lineWidth
    this.#size = { scale: 1, isDisplay, hasLargeSigns: isDisplay, isIndex: false, depth: 0 }
  }

  layOut(element: XmlElement): EquationBox {
    return this.#box(element, this.#size)
  }

  /** The sign of a sum, product or integral with its limits, without the term behind it. */
  layOutSign(nary: XmlElement): EquationBox {
    return this.#nary(nary, this.#size)
  }

  /** The indices behind something drawn that is as high as `base`, or behind letters, for which `base` is empty. */
  layOutIndices(element: XmlElement, base: EquationBox): EquationBox {
    const { ascent, descent } = base
    const em = this.#em(element, this.#size)
    const box = this.#withIndices(element, { width: 0, ascent, descent }, this.#size, em)
    const isTall = box.ascent + box.descent > tallText * em
    // Usual indices count as no higher than letters, so that the lines of the paragraph keep their distance.
    return isTall ? box : { ...box, ascent: textAscent * em, descent: textDescent * em }
  }

  /** A bracket around something that reaches as far as `inner`; undefined for one that is no higher than a text. */
  layOutBracket(sign: string, inner: EquationBox, look: PieceLook): EquationBox | undefined {
    const { size } = this.#lookOf(look, 1)
    const isTall = inner.ascent + inner.descent > tallText * size
    return isTall ? bracketBox(sign, inner, size) : undefined
  }

  #box(element: XmlElement, size: PartSize): EquationBox {
    if (size.depth > mostLevels) return this.#texts(equationText(element), size)
    const inner = { ...size, depth: size.depth + 1 }
    const part = (name: string) => this.#part(element, name, inner)
    const index = (name: string) => this.#part(element, name, smaller(inner))
    const em = this.#em(element, size)
    switch (element.name) {
      case 'm:f':
        return this.#fraction(element, inner, em)
      case 'm:rad': {
        const isSquare = hasOn(element, 'm:degHide')
        return root(part('m:e'), isSquare ? emptyBox : index('m:deg'), em)
      }
      case 'm:sSup':
      case 'm:sSub':
      case 'm:sSubSup':
        return this.#withIndices(element, part('m:e'), inner, em)
      case 'm:sPre':
        return beside([
          withIndices(emptyBox, { sub: index('m:sub'), sup: index('m:sup') }, em),
          part('m:e'),
        ])
      case 'm:limLow':
      case 'm:limUpp':
        return this.#limited(element, part('m:e'), inner, em)
      case 'm:nary':
        return beside([this.#nary(element, inner), part('m:e')])
      case 'm:func': {
        const inside = part('m:e')
        const { width } = this.#space(element, size)
        const space = { ...emptyBox, width: width + leanBack(inside) }
        return beside([part('m:fName'), space, inside])
      }
      case 'm:d':
        return this.#enclosed(element, inner, em)
      case 'm:m':
        return this.#matrix(element, inner, em)
      case 'm:eqArr':
        return this.#array(element, inner, em)
      case 'm:acc':
        return this.#accented(element, part('m:e'), size, em)
      case 'm:bar':
        return withLine(part('m:e'), em, propertyOf(element, 'm:pos') === 'top')
      case 'm:borderBox':
        return framedBox(element, part('m:e'), em)
      case 'm:overstrike':
        return overstrike(
          childrenNamed(element, 'm:e').map(layer => this.#row(layer, inner)),
          placeOf(propertyOf(element, 'm:mcJc')),
        )
      case 'm:phant':
        return isUnseen(element) ? withoutMarks(part('m:e')) : part('m:e')
      case 'm:groupChr':
        return this.#grouped(element, inner, em)
      default:
        return this.#row(element, size)
    }
  }

  /** `base` with a limit below or above it. */
  #limited(element: XmlElement, base: EquationBox, size: PartSize, em: number): EquationBox {
    const isAbove = element.name === 'm:limUpp'
    // Some converters write the brace above or below a part as its limit.
    const isBrace = braces.has(signsOf(childElement(element, 'm:lim')))
    const limit = isBrace
      ? lyingBrace(base.width, em, isAbove)
      : this.#part(element, 'm:lim', smaller(size))
    return isAbove
      ? withLimits(base, { above: limit }, em)
      : withLimits(withoutFeet(base), { below: limit }, em)
  }

  /** The content of a child; empty where there is none with that name. */
  #part(element: XmlElement, name: string, size: PartSize): EquationBox {
    const child = childElement(element, name)
    return child ? this.#row(child, size) : emptyBox
  }

  /** What stands in an element, side by side. */
  #row(parent: XmlElement, size: PartSize): EquationBox {
    const boxes: EquationBox[] = []
    let before = ''
    const children = elements(parent)
    for (const [at, child] of children.entries()) {
      if (isRun(child)) {
        const pieces = runPieces(child)
        const next = children[at + 1]
        for (const [index, piece] of pieces.entries()) {
          const following =
            pieces[index + 1] ?? (next && isRun(next) ? runPieces(next)[0] : undefined)
          const { text, look } = size.isIndex
            ? piece
            : withRoom(piece, before, letterAfter(following))
          boxes.push(textBox(text, this.#lookOf(look, size.scale)))
          before = letterBefore(piece)
        }
      } else if (!unshown.test(child.name)) {
        const box = this.#box(child, size)
        if (box.width === 0) continue
        if (child.name === 'm:func' && needsSpace(before)) boxes.push(this.#space(child, size))
        boxes.push(box)
        before = drawnLetter
      }
    }
    return beside(boxes)
  }

  #withIndices(element: XmlElement, base: EquationBox, size: PartSize, em: number): EquationBox {
    const sub = this.#part(element, 'm:sub', smaller(size))
    const sup = childElement(element, 'm:sup')
    if (!sup || !isPrimes(sup)) {
      return withIndices(base, { sub, sup: this.#part(element, 'm:sup', smaller(size)) }, em)
    }
    const top = Math.max(0, base.ascent - textAscent * em)
    return boxAround([
      { box: withIndices(base, { sub }, em), x: 0, y: 0 },
      { box: this.#row(sup, size), x: base.width + beforePrimes * em, y: -top },
    ])
  }

  #texts(pieces: readonly EquationPiece[], size: PartSize): EquationBox {
    return beside(
      pieces.map(({ text, script, look }) => {
        return textBox(text, this.#lookOf(look, script ? smaller(size).scale : size.scale))
      }),
    )
  }

  #fraction(element: XmlElement, size: PartSize, em: number): EquationBox {
    const kind = fractionKind(element)
    const isInLine = kind === 'lin'
    // Parts keep the text's size beside a "/", and in an equation with a line to itself also above and below the stroke.
    const inside =
      isInLine || (size.isDisplay && kind !== 'skw')
        ? { ...size, isDisplay: false, hasLargeSigns: false }
        : { ...smaller(size), isIndex: size.isIndex }
    const above = this.#part(element, 'm:num', inside)
    const below = this.#part(element, 'm:den', inside)
    if (isInLine) return beside([above, this.#sign('/', element, size), below])
    if (kind === 'skw') {
      const stroke = this.#sign('\u2044', element, size)
      return boxAround([
        { box: above, x: 0, y: -skewedRise * em },
        { box: stroke, x: above.width, y: 0 },
        { box: below, x: above.width + stroke.width, y: 0 },
      ])
    }
    const baselines = size.isDisplay ? displayBaselines : 0
    return fraction({ above, below, hasLine: kind !== 'noBar', baselines }, em)
  }

  /** The sign of a sum, product or integral with its limits, without the term behind it. */
  #nary(element: XmlElement, size: PartSize): EquationBox {
    const sign = propertyOf(element, 'm:chr') ?? '∫'
    const isIntegral = /[∫-∳]/.test(sign)
    const em = this.#em(element, size)
    const box = centred(this.#largeSign(sign, element, size, isIntegral), em)
    const below = this.#part(element, 'm:sub', smaller(size))
    const above = this.#part(element, 'm:sup', smaller(size))
    const place = propertyOf(element, 'm:limLoc') ?? (isIntegral ? 'subSup' : 'undOvr')
    const whole =
      place === 'undOvr' && size.hasLargeSigns
        ? withLimits(box, { above, below }, em)
        : withIndices(box, { sub: below, sup: above }, em)
    return { ...whole, width: whole.width + roomBehindSign * em }
  }

  #largeSign(
    sign: string,
    element: XmlElement,
    { scale, hasLargeSigns }: PartSize,
    isIntegral: boolean,
  ): EquationBox {
    const larger = signSize[hasLargeSigns ? (isIntegral ? 'integral' : 'sum') : 'inText']
    const drawAt = (growth: number) =>
      signBox(sign, this.#lookOf(signLook(element), scale * larger * growth))
    const drawn = drawAt(1)
    if (!hasLargeSigns) return drawn
    // In many fonts, sums and products are no higher than capital letters.
    const em = this.#lookOf(signLook(element), scale).size
    const missing = (leastSign * em) / (drawn.ascent + drawn.descent)
    return missing > 1 && missing < mostGrowth ? drawAt(missing) : drawn
  }

  #enclosed(element: XmlElement, size: PartSize, em: number): EquationBox {
    const parts = childrenNamed(element, 'm:e').map(part => this.#row(part, size))
    const inside = beside(parts)
    const sign = (name: string, usual: string) => {
      const text = propertyOf(element, name) ?? usual
      const isTall = inside.ascent + inside.descent > tallText * em
      const drawn = isTall ? bracketBox(text, inside, em) : undefined
      return drawn ?? (text ? this.#sign(text, element, size) : emptyBox)
    }
    const between = parts.flatMap((part, at) => (at > 0 ? [sign('m:sepChr', '|'), part] : [part]))
    return beside([sign('m:begChr', '('), ...between, sign('m:endChr', ')')])
  }

  #matrix(element: XmlElement, size: PartSize, em: number): EquationBox {
    const rows = childrenNamed(element, 'm:mr').map(row => childrenNamed(row, 'm:e'))
    const inside = { ...size, isDisplay: false }
    const cells = rows.map(row => row.map(cell => this.#row(cell, inside)))
    return centred(cellGrid(cells, em, matrixColumns(element)), em)
  }

  #array(element: XmlElement, size: PartSize, em: number): EquationBox {
    const rows = arrayRows(element)
    const isAligned = rows.some(({ cells }) => cells.length > 1)
    // The array itself counts as the first level.
    const isWhole = size.depth === 1
    const inside = isWhole ? size : { ...size, isDisplay: false }
    const cells = rows.map(row => row.cells.map(cell => this.#row(cell, inside)))
    const grid = cellGrid(cells, em, isAligned ? alignedColumns : leftColumn)
    const numbers = rows.map(({ number }) => (number ? this.#row(number, size) : emptyBox))
    const widest = numbers.reduce((most, { width }) => Math.max(most, width), 0)
    if (widest === 0) return centred(grid, em)
    const end = Math.max(grid.width + em + widest, (isWhole && this.#lineWidth) || 0)
    // The rows stand in the middle of the line, or further left where the numbers behind them need the room.
    const x = Math.min((end - grid.width) / 2, end - widest - em - grid.width)
    const ends = numbers.map((box, row) => ({ box, x: end - box.width, y: grid.baselines[row]! }))
    return centred(boxAround([{ box: grid, x, y: 0 }, ...ends]), em)
  }

  #accented(element: XmlElement, inner: EquationBox, size: PartSize, em: number): EquationBox {
    const sign = accentOf(element)
    const accented = letterWithAccent(inner, sign)
    if (accented) return accented
    const mark = wideAccent(sign, inner.width, em)
    if (mark) return withLimits(inner, { above: mark }, em)
    return beside([inner, this.#sign(sign, element, size)])
  }

  /** Words with a sign above or below them that groups them, or an arrow with words above or below it. */
  #grouped(element: XmlElement, size: PartSize, em: number): EquationBox {
    const sign = propertyOf(element, 'm:chr') ?? '⏟'
    const isAbove = propertyOf(element, 'm:pos') === 'top'
    const words = (as: PartSize) => this.#row(childElement(element, 'm:e') ?? element, as)
    // `m:vertJc` says which of both stands on the line: the upper one ("top") or the lower one ("bot").
    const isOnLine = (propertyOf(element, 'm:vertJc') === 'bot') !== isAbove
    if (isOnLine && canGrowLong(sign)) {
      const label = words(smaller(size))
      const arrow = longArrow(sign, Math.max(leastArrow * em, label.width + em), arrowHead * em)!
      const labels = isAbove ? { below: label } : { above: label }
      const room = { ...emptyBox, width: arrowRoom * em }
      return beside([room, withLimits(centred(arrow, em), labels, em), room])
    }
    const inner = words(size)
    const mark = braces.has(sign)
      ? lyingBrace(inner.width, em, isAbove)
      : this.#sign(sign, element, size)
    return withLimits(inner, isAbove ? { above: mark } : { below: mark }, em)
  }

  #sign(text: string, element: XmlElement, { scale }: PartSize): EquationBox {
    return textBox(text, this.#lookOf(signLook(element), scale))
  }

  #space(element: XmlElement, size: PartSize): EquationBox {
    return { ...emptyBox, width: thinSpace * this.#em(element, size) }
  }

  #em(element: XmlElement, { scale }: PartSize): number {
    return this.#lookOf(signLook(element), scale).size
  }
}

const braces: ReadonlySet<string | undefined> = new Set(['⏟', '⏞'])

/** Properties, and text that was deleted or moved away */
const unshown = /Pr$|^w:(?:del|moveFrom)$/

const isRun = ({ name }: XmlElement): boolean => name === 'm:r' || name === 'w:r'
