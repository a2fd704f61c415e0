import { drawnFont } from '#common/fonts/drawn-font.ts'
import type { MarkJson, NodeJson } from '../../../document-json.ts'
import { readInteger, readPx, readShare } from '../../../drawing/read-values.ts'
import { pxFromEmu } from '../../../drawing/units.ts'
import { usualTextSize } from '../../../drawing/usual-text-size.ts'
import type { SetText } from '../../../fitting/fittable-text.ts'
import { scaleLetters } from '../../../fitting/scale-letters.ts'
import { setText } from '../../../fitting/set-text.ts'
import { hasStandIn } from '../../../fonts/has-stand-in.ts'
import { sizeMark } from '../../../fonts/size-mark.ts'
import { engineLook } from '../../../measuring/usual-look.ts'
import {
  childElement,
  childrenNamed,
  elements,
  ownText,
  type XmlElement,
} from '../../../xml/xml-element.ts'
import type { Place } from '../place.ts'

/** px */
interface LineRoom {
  /** of a line */
  readonly width: number
  /** of all columns together */
  readonly height: number
}

/** What a shape leaves for its text. `body` is `p:txBody`; nothing for one without any room. */
export function roomIn(body: XmlElement, { width, height }: Place): LineRoom | undefined {
  const settings = childElement(body, 'a:bodyPr')?.attributes
  if (!settings) return undefined
  const count = Math.max(1, readInteger(settings.numCol))
  const sides =
    readPx(settings.lIns) + readPx(settings.rIns) + readPx(settings.spcCol) * (count - 1)
  const ends = readPx(settings.tIns) + readPx(settings.bIns)
  const room = {
    width: (pxFromEmu(width) - sides) / count,
    height: (pxFromEmu(height) - ends) * count,
  }
  return room.width > 0 && room.height > 0 ? room : undefined
}

/** The paragraphs (`a:p`) of a text that was just written, which say all that makes them wide and high. */
export const readWritten = (body: XmlElement): NodeJson[] =>
  childrenNamed(body, 'a:p').map(readParagraph)

/** Whether some of such a text is drawn in other letters than its author saw. */
export const isInStandIn = (body: XmlElement): boolean =>
  childrenNamed(body, 'a:p').some(paragraph =>
    elements(paragraph).some(run => {
      const text = childElement(run, 'a:t')
      return text && hasStandIn(ownText(text), fontIn(childElement(run, 'a:rPr'), 'a:latin'))
    }),
  )

/** Lays such paragraphs out in lines of that many px, in letters and with spaces of that share of their size. */
export function setWritten(written: readonly NodeJson[], width: number, share = 1): SetText {
  const paragraphs = scaleLetters(written, share, engineLook).map(paragraph => {
    const { paddingTop, paddingBottom, ...others } = paragraph.attrs ?? {}
    const [above, below] = [paddingTop, paddingBottom].map(space => Number(space) * share)
    return { ...paragraph, attrs: { ...others, paddingTop: above, paddingBottom: below } }
  })
  return setText(paragraphs, width)
}

function readParagraph(paragraph: XmlElement): NodeJson {
  const look = childElement(paragraph, 'a:pPr')
  const spaceOf = (name: string) => childElement(childElement(look, name), 'a:spcPts')
  // The values are in 1/100 pt, of which a px has 75.
  const pxOf = (name: string) => readInteger(spaceOf(name)?.attributes.val) / 75
  const textMarks = marksOf(childElement(paragraph, 'a:endParaRPr'))
  const left = readPx(look?.attributes.marL)
  const indent = readPx(look?.attributes.indent)
  // A hanging indent before a marker is the marker's: the text begins behind it.
  const hasMarker = !!look && elements(look).some(({ name }) => markers.has(name))
  const line = childElement(childElement(look, 'a:lnSpc'), 'a:spcPct')?.attributes.val
  return {
    type: 'paragraph',
    attrs: {
      textMarks,
      lineHeight: line ? readShare(line) : 1,
      paddingTop: pxOf('a:spcBef'),
      paddingBottom: pxOf('a:spcAft'),
      indentLeft: left,
      indentFirst: left + (hasMarker ? Math.max(0, indent) : indent),
      indentRight: readPx(look?.attributes.marR),
    },
    content: elements(paragraph).flatMap(readRun),
  }
}

const markers = new Set(['a:buChar', 'a:buAutoNum', 'a:buBlip'])

function readRun(run: XmlElement): NodeJson[] {
  const marks = marksOf(childElement(run, 'a:rPr'))
  if (run.name === 'a:br') return [{ type: 'hard_break', marks }]
  const text = childElement(run, 'a:t')
  return text && ownText(text) ? [{ type: 'text', text: ownText(text), marks }] : []
}

/** Texts share a few looks, and measuring knows each by its marks. */
const knownMarks = new WeakMap<XmlElement, readonly MarkJson[]>()

function marksOf(look: XmlElement | undefined): readonly MarkJson[] {
  if (!look) return []
  let marks = knownMarks.get(look)
  if (!marks) {
    marks = readMarks(look)
    knownMarks.set(look, marks)
  }
  return marks
}

function readMarks(look: XmlElement): readonly MarkJson[] {
  const { sz, b, i, spc } = look.attributes
  const latin = fontIn(look, 'a:latin')
  return [
    sizeMark(readInteger(sz) / 100 || usualTextSize),
    {
      _: 'font_family',
      value: drawnFont(latin),
      eastAsia: drawnFont(fontIn(look, 'a:ea', latin)),
      complexScript: drawnFont(fontIn(look, 'a:cs', latin)),
    },
    ...(b === '1' ? [{ _: 'strong' } as const] : []),
    ...(i === '1' ? [{ _: 'em' } as const] : []),
    ...(spc ? [{ _: 'letter_spacing', value: readInteger(spc) / 100 } as const] : []),
  ]
}

const fontIn = (look: XmlElement | undefined, name: string, usual = 'Arial'): string =>
  childElement(look, name)?.attributes.typeface ?? usual
