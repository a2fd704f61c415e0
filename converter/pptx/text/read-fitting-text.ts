import type { Size } from '#common/size.ts'
import { smallOverhang } from '#common/text/lines/text-fitter.ts'
import { fitText } from '../../fitting/fit-text.ts'
import {
  type BoxFit,
  type TextRoom,
  type Tightness,
  untightened,
} from '../../fitting/fittable-text.ts'
import { leastOfMeasured } from '../../fitting/fitting-rules.ts'
import { textHeight } from '../../fitting/set-text.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import {
  type ReadText,
  readText,
  type TextBodyJson,
  type TextSurroundings,
} from './read-text-body.ts'
import { type SlideText, setLines } from './set-lines.ts'
import type { TextSource } from './text-source.ts'

/** Reads a text that keeps to its box, as far as it did for its author. */
export function readFittingText(
  body: XmlElement,
  room: TextRoom & Size,
  source: TextSource,
  surroundings: TextSurroundings,
): TextBodyJson {
  const settings = childElement(body, 'a:bodyPr')
  if (settings?.attributes.wrap === 'none') {
    const text = readText(body, source, { ...surroundings, width: undefined })
    const isMeasured = childElement(settings, 'a:spAutoFit') !== undefined
    return { ...text, ...(isMeasured ? setAsWide(text, room) : setLines(text)) }
  }
  const text = readText(body, source, surroundings)
  const set = (tightness: Tightness) => setLines(text, tightness)
  return { ...text, ...fitText({ ...text, fit: fitOf(settings), set }, room) }
}

/** px, and as a share: by how much a box is higher or lower than the lines that it was made for */
const [mostOff, shareOff] = [1.5, 0.01]

/**
 * A box that grows with its lines shows how wide these were for the author. Generated files say that boxes grow, too,
 * but give them any size: these are told by a height that isn't that of their lines.
 */
function setAsWide(text: ReadText, { width, height }: Size): SlideText {
  const set = setLines(text)
  if (Math.abs(height - set.height) > mostOff + shareOff * height) return set
  const widest = set.lines.reduce((most, line) => Math.max(most, line.width), 0)
  const letters = Math.floor((100 * width) / widest) / 100
  const isTooWide = text.hasStandIn && letters < 1 - smallOverhang && letters >= leastOfMeasured
  return isTooWide ? setLines(text, { ...untightened, letters }) : set
}

/** The text of a table's cell, whose row grows with all of its lines, even empty ones at the end. */
export function readCellText(
  body: XmlElement,
  { width, height }: Size,
  source: TextSource,
  surroundings: TextSurroundings,
): TextBodyJson {
  const text = readText(body, source, { ...surroundings, width })
  const set = (tightness: Tightness): SlideText => {
    const lines = setLines(text, tightness)
    return { ...lines, height: textHeight(lines.paragraphs, lines.lines, lines.usual) }
  }
  return { ...text, ...fitText({ ...text, fit: 'grows', set }, { height }) }
}

/**
 * The author's program says how far it shrank a text. Where it doesn't, the text fitted, or comes from a program that
 * left the shrinking to others.
 */
function fitOf(settings: XmlElement | undefined): BoxFit {
  if (childElement(settings, 'a:spAutoFit')) return 'fits'
  const shrunk = childElement(settings, 'a:normAutofit')?.attributes
  if (!shrunk) return 'unsaid'
  return shrunk.fontScale || shrunk.lnSpcReduction ? 'fits' : 'shrinks'
}
