import { option } from '../../art/option-numbers.ts'
import { type ArtRecord, findRecord, readRecords } from '../../art/records.ts'
import type { Shape } from '../../art/shape.ts'
import type { ShapeOptions } from '../../art/shape-options.ts'
import { textAnchor } from '../../art/text-anchor.ts'
import { textFit } from '../../art/text-fit.ts'
import { textFlow } from '../../art/text-flow.ts'
import { usualInset } from '../../drawing/read-inset.ts'
import { angleFromDegrees, emuFromPt } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { isElement, type XmlElement } from '../../xml/xml-element.ts'
import type { PageSource } from '../page-source.ts'
import { type PageLines, todayAs } from '../pages/page-lines.ts'
import { deckRecord } from '../record-types.ts'
import { readStoredText, type StoredText, type TextSign } from '../text/stored-text.ts'
import { writeText } from '../text/write-text.ts'
import type { ShapeRole } from './shape-role.ts'

/** The text of a shape; undefined for one without. */
export function readShapeText({ text }: Shape, source: PageSource): StoredText | undefined {
  if (!text) return undefined
  const records = readRecords(text)
  const reference = findRecord(records, deckRecord.outlineText)?.content
  const outline = reference && source.texts.get(reference.u32(0))
  const all: readonly ArtRecord[] = outline ? [...outline, ...records] : records
  return readStoredText(all, source.deck.budget)
}

/**
 * A master's frame for the date, number or footer may have no sign that stands for it in its text. Then it shows what its
 * own `kind` says.
 */
export function withPageLine(text: StoredText, kind: TextSign['kind']): StoredText {
  if (text.signs.size > 0) return text
  // The sign is shown instead of the character at its place.
  return { ...text, text: '*', signs: new Map([[0, { kind, dateForm: 0 }]]) }
}

/** XML elements that a paragraph consists of, roughly */
const elementsOfParagraph = 3

/** `p:txBody` */
export function textElement(
  text: StoredText,
  shape: Shape,
  { numberings }: ShapeRole,
  source: PageSource,
): XmlElement {
  const { styles, look, pageLines, deck, part } = source
  const paragraphs = writeText(text, {
    styles,
    look,
    numberings: text.numberings.length > 0 ? text.numberings : numberings,
    linkOf: action => deck.links.elementOf(action, part),
    textOf: sign => textOfSign(sign, pageLines),
  })
  deck.budget.addElements(paragraphs.length * elementsOfParagraph)
  const style = styles.listStyle(text.kind, look)
  const shown = standsInMiddle(shape) ? paragraphs.map(centred) : paragraphs
  return makeElement('p:txBody', {}, [frameElement(shape), style, ...shown])
}

/** A text that never wraps may stand in the middle of its shape as a whole, however its lines are aligned. */
function standsInMiddle({ options }: Shape): boolean {
  return !isWrapped(options) && textAnchor(options).isCentred
}

function centred(paragraph: XmlElement): XmlElement {
  const [look, ...runs] = paragraph.children
  if (!look || !isElement(look) || look.name !== 'a:pPr') return paragraph
  const attributes = { ...look.attributes, algn: 'ctr' }
  return { ...paragraph, children: [{ ...look, attributes }, ...runs] }
}

/** Nothing for the slide's number, which `writeText` writes as a field. */
function textOfSign({ kind, dateForm }: TextSign, lines: PageLines | undefined): string {
  if (kind === 'today') return todayAs(dateForm)
  if (kind === 'date') return lines?.date ?? todayAs(dateForm)
  return kind === 'footer' ? (lines?.footer ?? '') : ''
}

const neverWraps = 2
const isWrapped = (options: ShapeOptions) => options.number(option.textWrap) !== neverWraps

/** EMU by which lines may be longer than their room: in the program's own fonts they are up to a point shorter. */
const slack = emuFromPt(1)

function frameElement({ options, flipV }: Shape): XmlElement {
  const wraps = isWrapped(options)
  const right = options.number(option.textRight) ?? usualInset.beside
  const anchor = textAnchor(options)
  const attributes = {
    lIns: options.number(option.textLeft) ?? usualInset.beside,
    tIns: options.number(option.textTop) ?? usualInset.above,
    rIns: wraps ? Math.max(0, right - slack) : right,
    bIns: options.number(option.textBottom) ?? usualInset.above,
    anchor: anchor.down,
    anchorCtr: wraps && anchor.isCentred ? 1 : undefined,
    wrap: wraps ? 'square' : 'none',
    // The text of a mirrored shape stays upright.
    rot: flipV ? angleFromDegrees(180) : undefined,
    vert: textFlow(options),
  }
  return makeElement('a:bodyPr', attributes, textFit(options))
}
