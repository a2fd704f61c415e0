import { ptFromPx } from '#common/css-units.ts'
import type { Size } from '#common/size.ts'
import { type ArtRecord, findRecord, readRecords } from '../../art/records.ts'
import { castShadow } from '../../art/shadow-element.ts'
import type { Shape } from '../../art/shape.ts'
import { option, type ShapeOptions } from '../../art/shape-options.ts'
import { readStoredColor } from '../../art/stored-color.ts'
import { textFit } from '../../art/text-fit.ts'
import { textFlow } from '../../art/text-flow.ts'
import { brightnessOf } from '../../drawing/color/brightness.ts'
import { fittingSize } from '../../drawing/fitting-size.ts'
import { isRound, letterForm, shareOfRing } from '../../drawing/lettering/letter-forms.ts'
import { emuFromPt, pxFromEmu } from '../../drawing/units.ts'
import { letterPresetOfNumber } from '../../drawing/vml/shape-numbers.ts'
import { makeElement } from '../../xml/make-element.ts'
import { isElement, type XmlElement } from '../../xml/xml-element.ts'
import type { PageSource } from '../page-source.ts'
import { type PageLines, todayAs } from '../pages/page-lines.ts'
import { deckRecord } from '../record-types.ts'
import { characterElement, textColor } from '../text/properties-elements.ts'
import { readStoredText, type StoredText, type TextSign } from '../text/stored-text.ts'
import { writeText } from '../text/write-text.ts'
import type { ShapeRole } from './shape-role.ts'

/** The text of a shape; undefined for one without. */
export function readShapeText({ text }: Shape, source: PageSource): StoredText | undefined {
  if (!text) return undefined
  const records = readRecords(text)
  const reference = findRecord(records, deckRecord.outlineText)?.content
  const outline = reference && source.texts[reference.u32(0)]
  const all: readonly ArtRecord[] = outline ? [...outline, ...records] : records
  return readStoredText(all, source.deck.budget)
}

/** Room that a master has for a line may name the line, or leave it to its own kind. */
export function withLine(text: StoredText, kind: TextSign['kind']): StoredText {
  if (text.signs.size > 0) return text
  return { ...text, text: '*', signs: new Map([[0, { kind, dateForm: 0 }]]) }
}

/** What a paragraph consists of, roughly */
const elementsOfParagraph = 3

/** `p:txBody` */
export function textElement(
  text: StoredText,
  shape: Shape,
  { numberings }: ShapeRole,
  source: PageSource,
): XmlElement {
  const { styles, look, lines, deck, part } = source
  const paragraphs = writeText(text, {
    styles,
    look,
    numberings: text.numberings.length > 0 ? text.numberings : numberings,
    linkOf: action => deck.links.elementOf(action, part),
    textOf: sign => textOfSign(sign, lines),
  })
  deck.budget.addElements(paragraphs.length * elementsOfParagraph)
  const style = styles.listStyle(text.kind, look)
  const shown = standsInMiddle(shape) ? paragraphs.map(centred) : paragraphs
  return makeElement('p:txBody', {}, [frameElement(shape), style, ...shown])
}

const middleAnchors = [3, 4, 5, 8, 9]

/** A text that never wraps may stand in the middle of its shape as a whole, however its lines are aligned. */
function standsInMiddle({ options }: Shape): boolean {
  const isWrapped = options.number(option.textWrap) !== neverWraps
  return !isWrapped && middleAnchors.includes(options.number(option.textAnchor) ?? 0)
}

function centred(paragraph: XmlElement): XmlElement {
  const [look, ...runs] = paragraph.children
  if (!look || !isElement(look) || look.name !== 'a:pPr') return paragraph
  const attributes = { ...look.attributes, algn: 'ctr' }
  return { ...paragraph, children: [{ ...look, attributes }, ...runs] }
}

/** EMU for each pt of the letters: above a far shadow, small ones would be unreadable. */
const shadowShare = 800
/** EMU: 3 pt */
const farthestShadow = 38_100
/** pt */
const usualSize = 18
/** Brightness, from 0 to 1, up to which letters are black, and from which on they are light. */
const mostOfBlack = 0.1
const leastOfLight = 0.5

/** Letters that throw a shadow, which is that of their whole text: most of what is seen of it tells. */
export function letterShadow(
  { kind, characters, paragraphs }: StoredText,
  { styles, look: source }: Pick<PageSource, 'styles' | 'look'>,
): XmlElement | undefined {
  const usual = styles.formatAt(kind, paragraphs[0]?.level ?? 0).characters
  let [from, all, shaded, light] = [0, 0, 0, 0]
  let smallest = Number.POSITIVE_INFINITY
  let brightest = 0
  for (const run of characters.length > 0 ? characters : [{ end: 1, format: {} }]) {
    const { shadow, size = usualSize, color } = { ...usual, ...run.format }
    const area = (run.end - from) * size * size
    from = run.end
    all += area
    smallest = Math.min(smallest, size)
    if (!shadow) continue
    shaded += area
    const shown = color === undefined ? undefined : textColor(color, source)
    const brightness = brightnessOf(`#${shown ?? '000000'}`)
    brightest = Math.max(brightest, brightness)
    if (brightness >= leastOfLight) light += area
  }
  if (shaded * 2 <= all) return undefined
  const distance = Math.min(farthestShadow, Math.round(shadowShare * smallest))
  // Black letters stand on a light ground, and would be hard to tell from a dark shadow. So would other dark ones from
  // more than half of it.
  const isBlack = brightest < mostOfBlack
  return castShadow({
    right: distance,
    down: distance,
    blur: 0,
    color: isBlack ? 'c0c0c0' : '000000',
    opacity: isBlack || light === all ? 1 : 0.5,
  })
}

function textOfSign({ kind, dateForm }: TextSign, lines: PageLines | undefined): string {
  if (kind === 'today') return todayAs(dateForm)
  if (kind === 'date') return lines?.date ?? todayAs(dateForm)
  return kind === 'footer' ? (lines?.footer ?? '') : ''
}

const neverWraps = 2
const anchors = ['t', 'ctr', 'b', 't', 'ctr', 'b', 't', 'b', 't', 'b']
/** EMU: the program's own letters are up to a point narrower in a line, which then doesn't end before a last word. */
const hair = emuFromPt(1)

/** EMU between the sides of a shape and its text: 0.1 and 0.05 inches */
const usualInset = { beside: 91_440, above: 45_720 }

/** 1/60000 degrees */
const halfTurn = 10_800_000

function frameElement({ options, flipV }: Shape): XmlElement {
  const isWrapped = options.number(option.textWrap) !== neverWraps
  const right = options.number(option.textRight) ?? usualInset.beside
  const anchor = options.number(option.textAnchor) ?? 0
  const attributes = {
    lIns: options.number(option.textLeft) ?? usualInset.beside,
    tIns: options.number(option.textTop) ?? usualInset.above,
    rIns: isWrapped ? Math.max(0, right - hair) : right,
    bIns: options.number(option.textBottom) ?? usualInset.above,
    anchor: anchors[anchor],
    anchorCtr: isWrapped && middleAnchors.includes(anchor) ? 1 : undefined,
    wrap: isWrapped ? 'square' : 'none',
    // The text of a mirrored shape stays upright.
    rot: flipV ? halfTurn : undefined,
    vert: textFlow(options),
  }
  return makeElement('a:bodyPr', attributes, textFit(options))
}

/** The place of the text's colour in the scheme of a page. */
const schemeText = 1

const solid = (val: string): XmlElement =>
  makeElement('a:solidFill', {}, [makeElement('a:srgbClr', { val })])

/** Text takes no picture. Files keep a colour like that of the picture for whoever can't show it. */
function colorBesidePicture(options: ShapeOptions, colors: readonly string[]): string {
  const stored = options.number(option.fillColor)
  const color = stored === undefined ? undefined : readStoredColor(stored, options, colors)
  return color ?? colors[schemeText] ?? '000000'
}

/** What the letters of a shape are painted with, instead of the shape. */
export interface LetterPaint {
  readonly fill: XmlElement
  readonly line: XmlElement
  readonly shadow: XmlElement | undefined
}

/** of `option.letterFlags` */
const boldFlag = 0x20
const italicFlag = 0x10

/** Letters that the file bends and stretches to fill a shape. */
export function letterElement(
  words: string,
  { options, preset }: Shape,
  size: Size,
  { fill, line, shadow }: LetterPaint,
  colors: readonly string[],
): XmlElement {
  const typeface = options.text(option.letterFont)
  const box = { width: pxFromEmu(size.width), height: pxFromEmu(size.height) }
  const isBold = options.flag(option.letterFlags, boldFlag) ?? false
  const form = letterPresetOfNumber.get(preset) ?? 'textPlain'
  const look = characterElement(
    'a:rPr',
    {
      size: isRound(letterForm(form))
        ? Math.round(ptFromPx(shareOfRing * Math.min(box.width, box.height)))
        : fittingSize(words, box, { name: typeface, isBold }),
      bold: isBold,
      italic: options.flag(option.letterFlags, italicFlag) ?? false,
    },
    { fonts: [], colors: [] },
    [
      line,
      fill.name === 'a:blipFill' ? solid(colorBesidePicture(options, colors)) : fill,
      shadow,
      typeface ? makeElement('a:latin', { typeface }) : undefined,
    ],
  )
  const frame = makeElement(
    'a:bodyPr',
    { ...{ lIns: 0, tIns: 0, rIns: 0, bIns: 0 }, anchor: 'ctr', wrap: 'none' },
    [makeElement('a:prstTxWarp', { prst: form })],
  )
  const paragraphs = words
    .split(/\r\n?|\n/)
    .map(line =>
      makeElement('a:p', {}, [
        makeElement('a:pPr', { algn: 'ctr' }),
        makeElement('a:r', {}, [look, makeElement('a:t', {}, [line])]),
      ]),
    )
  return makeElement('p:txBody', {}, [frame, ...paragraphs])
}
