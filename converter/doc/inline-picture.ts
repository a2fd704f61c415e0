import type { Size } from '#common/size.ts'
import type { Media } from '../art/media.ts'
import { readRecords } from '../art/records.ts'
import { readShape } from '../art/shape.ts'
import { readStoredPicture, type StoredPicture } from '../art/stored-picture.ts'
import { linePicture, textDrawing } from '../art/text-drawing.ts'
import { chartElement, textShape } from '../art/text-shape.ts'
import { attempt } from '../attempt.ts'
import type { BinaryView } from '../container/binary-view.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { emuFromPt, emuFromTwips } from '../drawing/units.ts'
import { makeElement } from '../xml/make-element.ts'
import { elements, type XmlElement } from '../xml/xml-element.ts'
import { numberedColor } from './look-values.ts'

/** Bytes from the beginning of a picture to what its head says */
const headPlaces = {
  headSize: 4,
  kind: 6,
  width: 28,
  height: 30,
  widthShare: 32,
  heightShare: 34,
  cutLeft: 36,
  cutTop: 38,
  cutRight: 40,
  cutBottom: 42,
  frameWidth: 46,
  frameKind: 47,
  frameColor: 48,
} as const

/** The kinds whose picture is a shape; the second one has a name before it. */
const shapeKind = 0x64
const namedShapeKind = 0x66

/**
 * Reads a picture that stands in a line, at its place in `data`. `part` is the one that shows it, `chart` the id of the
 * chart that it is a picture of.
 */
export function readInlinePicture(
  data: BinaryView,
  place: number,
  part: string,
  media: Media,
  budget: ReadingBudget,
  chart?: string,
): XmlElement | undefined {
  const picture = data.part(place, data.u32(place))
  if (chart) return textDrawing(chartElement(chart), sizeOf(picture))
  budget.unpack(picture.length)
  const kind = picture.u16(headPlaces.kind)
  let at = picture.u16(headPlaces.headSize)
  if (kind === namedShapeKind) at += 1 + picture.u8(at)
  const content = picture.from(at)
  if (kind !== shapeKind && kind !== namedShapeKind) {
    const metafile = () => ({ bytes: content.bytes, extension: 'wmf' })
    const id = media.idOf(part, `data ${place}`, metafile)
    return id === undefined ? undefined : linePicture(id, sizeOf(picture))
  }
  const size = sizeOf(picture)
  const figure = readFigure(content, size, budget, (number, read) =>
    media.idOf(part, `data ${place} ${number}`, read),
  )
  return figure && textDrawing(withFrame(figure, readFrame(picture)), size)
}

/** A shape, then the pictures in it. `idOf` gives the id by which the part of the text refers to one of these. */
function readFigure(
  content: BinaryView,
  size: Size,
  budget: ReadingBudget,
  idOf: (number: number, read: () => StoredPicture | undefined) => string | undefined,
): XmlElement | undefined {
  const [first, ...pictures] = readRecords(content)
  const shape = first && readShape(first)
  if (!shape) return undefined
  // Some programs count the pictures of the whole text here, though the shape has only its own.
  const read = (number: number) =>
    readStoredPicture(pictures[number - 1] ?? pictures[0], content, budget)
  const paint = {
    colors: [],
    pictureId: (number: number) => idOf(number, () => read(number)),
    pictureOf: (number: number) => attempt('A picture', () => read(number)),
  }
  const box = { left: 0, top: 0, ...size }
  return textShape(shape, box, { paint, textOf: () => undefined })
}

/** The line around a picture. All four sides have one of their own; they only differ where a program can't show it. */
function readFrame(picture: BinaryView): XmlElement | undefined {
  const width = picture.u8(headPlaces.frameWidth)
  const kind = picture.u8(headPlaces.frameKind)
  // Both 0 and 255 stand for no line.
  if (width === 0 || kind === 0 || kind === 255) return undefined
  const name = numberedColor(picture.u8(headPlaces.frameColor))
  const paint = makeElement('a:srgbClr', { val: name === 'auto' ? '000000' : name })
  // Widths are in 1/8 pt.
  return makeElement('a:ln', { w: emuFromPt(width / 8) }, [makeElement('a:solidFill', {}, [paint])])
}

function withFrame(figure: XmlElement, frame: XmlElement | undefined): XmlElement {
  if (!frame || figure.name !== 'pic:pic') return figure
  const children = elements(figure).map(child => {
    if (child.name !== 'pic:spPr') return child
    const others = elements(child).filter(({ name }) => name !== 'a:ln')
    return { ...child, children: [...others, frame] }
  })
  return { ...figure, children }
}

/**
 * EMU. The whole picture's own size stands in twips, and what is shown of it in thousandths of that, which count where
 * it was cut as well as how it was scaled. Some programs only scale by these, and have the twips that are cut off at
 * each side in four other places, where all others write 0.
 */
function sizeOf(picture: BinaryView): Size {
  const { width, widthShare, cutLeft, cutRight } = headPlaces
  const { height, heightShare, cutTop, cutBottom } = headPlaces
  const lengthOf = (own: number, share: number, cut: readonly [number, number]) => {
    const shown = picture.u16(own) - picture.i16(cut[0]) - picture.i16(cut[1])
    return emuFromTwips(Math.max(0, shown) * ((picture.u16(share) || 1000) / 1000))
  }
  return {
    width: lengthOf(width, widthShare, [cutLeft, cutRight]),
    height: lengthOf(height, heightShare, [cutTop, cutBottom]),
  }
}
