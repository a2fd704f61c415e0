/*
 * Turns equations, and words with a reading above them, into content of the paragraph that is
 * open. `read` has the equation laid out as pieces, which are then added in order as text, line
 * ends or drawings. Drawings that don't fit or cost too much are replaced by pieces of plain text
 * that go the same way. In paragraphs that run to the left, invisible direction marks are put
 * around the equation and its line ends. What is read is written straight into the paragraph's
 * content, so calls have to follow the order of the file.
 */
import { pxFromPt } from '#common/css-units.ts'
import { layoutCosts } from '#common/painting/costs.ts'
import type { MarkJson } from '../../document-json.ts'
import { drawEquation } from '../../equations/draw-equation.ts'
import { countTexts, type EquationLook } from '../../equations/equation-box.ts'
import { EquationLayout, type LookOf } from '../../equations/equation-layout.ts'
import type { DrawnPart, EquationPiece, PieceLook } from '../../equations/equation-pieces.ts'
import { equationText } from '../../equations/equation-text.ts'
import { fullSize } from '../../equations/full-size.ts'
import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import { childElement, descendant, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import { equationProperties, raisedLetters } from './equation-properties.ts'
import type { OpenParagraph } from './open-paragraph.ts'
import type { ParagraphContent } from './paragraph-content.ts'
import { readingAbove } from './reading-above.ts'
import type { RunFormat, TextStyle } from './run-format.ts'
import type { TextWriter } from './text-writer.ts'

/** Equations run to the right in any text: this mark says so, where each of their lines begins and ends. */
const leftToRight: EquationPiece = {
  text: '\u200e',
  script: undefined,
  look: { slant: 'upright' },
}

/** Reads equations, and words with their reading above them, which are drawn like these. */
export class EquationReader {
  readonly #source: DocxSource
  readonly #story: Story
  readonly #frame: Frame
  readonly #style: TextStyle
  readonly #content: ParagraphContent
  readonly #texts: TextWriter

  constructor(paragraph: OpenParagraph, texts: TextWriter) {
    this.#source = paragraph.source
    this.#story = paragraph.story
    this.#frame = paragraph.frame
    this.#style = paragraph.style
    this.#content = paragraph.content
    this.#texts = texts
  }

  /** Equations that have a line to themselves are drawn larger, and so are all of fields. */
  read(equation: XmlElement, isOfField = false): void {
    // Equations in parts of a field that aren't shown leave nothing behind.
    if (!this.#story.fields.showsText) return
    const isParagraph = equation.name === 'm:oMathPara'
    const isDisplay = isParagraph || isOfField || equation.attributes[fullSize] !== undefined
    // This has to be asked before any piece is added, as the content isn't empty afterwards. An
    // equation behind text keeps the paragraph's alignment and gets no line width to be laid out
    // in.
    const isAlone = isParagraph && this.#content.isEmpty
    if (isAlone) {
      const align = descendant(equation, 'm:oMathParaPr', 'm:jc')?.attributes['m:val']
      // Whatever isn't left or right, a missing value included, is centred.
      this.#content.equationAlign = align === 'left' || align === 'right' ? align : 'center'
    }
    const lookOf: LookOf = (look, scale) => this.#equationLook(look, scale)
    const lineWidth = isAlone ? this.#content.lineWidth : undefined
    const pieces = equationText(equation, new EquationLayout(lookOf, isDisplay, lineWidth))
    if (!this.#content.runsLeft) {
      this.#addPieces(pieces)
      return
    }
    // The order matters: the joints stand outside, next to the surrounding text, and the
    // left-to-right marks inside, next to the equation.
    this.#addJoint()
    this.#addPieces([leftToRight, ...pieces, leftToRight])
    this.#addJoint()
  }

  /** Texts that run to the right, too, would else stand together with an equation beside them. */
  #addJoint(): void {
    // The joint borrows the format of an upright piece, so where that is hidden no joint is added.
    const { format, marks } = this.#lookOf(leftToRight)
    if (!format.hidden) this.#texts.addMarked('\u200f', { ...format, runsLeft: true }, marks)
  }

  #equationLook(look: PieceLook, scale: number): EquationLook {
    const format = this.#source.runs.of(this.#style, equationProperties(look))
    const px = pxFromPt(format.latin.size) * scale
    // Pieces with a slant are sized by the layout's scale alone. Those without one keep their own
    // format, where a superscript of 16 px becomes 10.67 px, raised by 5.33.
    const place = look.slant ? { size: px } : raisedLetters(format, px)
    return { marks: this.#texts.marksOf(format), font: format.latin.name, ...place }
  }

  /**
   * Also takes the pieces that stand in for a drawing, so it and `#addDrawn` may call each other.
   */
  #addPieces(pieces: readonly EquationPiece[]): void {
    for (const piece of pieces) {
      const { format, marks } = this.#lookOf(piece)
      if (format.hidden) continue
      if (piece.drawn) this.#addDrawn(piece.drawn, this.#equationLook(piece.look, 1))
      else if (piece.text === '\n') this.#addLineEnd(marks)
      else this.#texts.addMarked(piece.text, { ...format, runsLeft: false }, marks)
    }
  }

  #addLineEnd(marks: readonly MarkJson[]): void {
    // Each line of the equation needs the mark at both of its ends, so one closes the line above
    // the break and one opens the line below. The mark is neither a drawing nor a line end, so
    // this goes no deeper.
    const direction = this.#content.runsLeft ? [leftToRight] : []
    this.#addPieces(direction)
    this.#content.addLineEnd(marks)
    this.#addPieces(direction)
  }

  #lookOf({ script, look }: EquationPiece) {
    const format = this.#source.runs.of(this.#style, equationProperties(look))
    const marks = this.#texts.marksOf(format)
    // Without a script this says subscript, but then it isn't used.
    const kind = script === 'super' ? 'superscript' : 'subscript'
    return {
      format,
      marks: script ? this.#source.runs.marks.scripted(marks, format.latin.size, kind) : marks,
    }
  }

  #addDrawn({ box, instead }: DrawnPart, look: EquationLook): void {
    // A box without width is left out altogether, its text included.
    if (box.width === 0) return
    // The budget is asked last, so a box that is too wide for the frame or too high for the page
    // never reaches it.
    const isTooMuch =
      box.width > this.#frame.width ||
      box.ascent + box.descent > this.#source.page.contentHeight ||
      !this.#source.pages.budget.layOut('equations', countTexts(box) * layoutCosts.run)
    if (isTooMuch) this.#addPieces(instead())
    else this.#content.addNode(drawEquation(box, look, instead()))
  }

  /** Adds a word with its reading above it. False, and nothing is added, where that can't stand there. */
  addReading(ruby: XmlElement, format: RunFormat): boolean {
    const above = readingAbove(ruby, (run, letter) => this.#letterLook(run, letter))
    // No reading that can stand there, or no budget for it, both end in false, before anything is
    // added; the caller still has the word to write.
    const isAffordable =
      above &&
      this.#source.pages.budget.layOut('equations', countTexts(above.box) * layoutCosts.run)
    if (!isAffordable) return false
    // The letters have sizes of their own. By this one, `drawEquation` would add room above, as `makeRoomForReadings` does.
    const look = { marks: this.#texts.marksOf(format), font: format.latin.name, size: 0 }
    const instead = { text: above.text, script: undefined, look: {} }
    const node = drawEquation(above.box, look, [instead])
    this.#content.addNode(node)
    // The same node is noted among the readings, so that room can be made above its line later.
    this.#content.readings.push(node)
    return true
  }

  /** Drawn texts have but one font: the one that the file has for this letter's script. */
  #letterLook(run: XmlElement, letter: string): EquationLook {
    const format = this.#source.runs.of(this.#style, childElement(run, 'w:rPr'))
    const marks = this.#texts.marksOf(format)
    // Where the run's marks name no font, the one of the paragraph's style is taken.
    const family = marks.find(({ _ }) => _ === 'font_family') ?? this.#style.base.family
    const font = String(eastAsianLetters.test(letter) ? family.eastAsia : family.value)
    const drawn: MarkJson = { _: 'font_family', value: font, fit: family.fit }
    // Compared by identity: a family taken from the style is not among the marks, and then nothing
    // is dropped. Otherwise the new mark takes the place of the old one.
    const others = marks.filter(mark => mark !== family)
    return { marks: [drawn, ...others], font, size: pxFromPt(format.latin.size) }
  }
}
