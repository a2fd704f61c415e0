import type { Media } from '../art/media.ts'
import { type ArtRecord, readRecords } from '../art/records.ts'
import { readShape, type Shape } from '../art/shape.ts'
import { option } from '../art/shape-options.ts'
import { readStoredPicture } from '../art/stored-picture.ts'
import type { BinaryView } from '../container/binary-view.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { shapeElement } from './shape-element.ts'

/** The kinds whose picture is a shape; the second one has a name before it. */
const shapeKind = 0x64
const namedShapeKind = 0x66

/** Reads a picture that stands in a line, at its place in `data`. `part` is the one that shows it. */
export function readInlinePicture(
  data: BinaryView,
  place: number,
  part: string,
  media: Media,
  budget: ReadingBudget,
): XmlElement | undefined {
  const picture = data.part(place, data.u32(place))
  budget.unpack(picture.length)
  const kind = picture.u16(6)
  let at = picture.u16(4)
  if (kind === namedShapeKind) at += 1 + picture.u8(at)
  const content = picture.from(at)
  if (kind !== shapeKind && kind !== namedShapeKind) {
    const id = media.idOf(part, `data ${place}`, () => ({ bytes: content.bytes, extension: 'wmf' }))
    const style = sizeOf(picture, undefined).join(';')
    const image = id && makeElement('v:imagedata', { 'r:id': id })
    return image
      ? makeElement('w:pict', {}, [makeElement('v:rect', { style }, [image])])
      : undefined
  }
  const [first, ...pictures] = readRecords(content)
  const shape = first && readShape(first)
  if (!shape) return undefined
  const element = shapeElement(shape, sizeOf(picture, shape), {
    pictureId: number => {
      const record: ArtRecord | undefined = pictures[number - 1] ?? pictures[0]
      return media.idOf(part, `data ${place} ${number}`, () =>
        readStoredPicture(record, content, budget),
      )
    },
    textOf: () => undefined,
  })
  return makeElement('w:pict', {}, [element])
}

/** The picture's own size, before it was cut and scaled, stands in twips, the scales in thousandths. */
function sizeOf(picture: BinaryView, shape: Shape | undefined): string[] {
  const cut = (side: number) => (shape?.options.number(side) ?? 0) / 65_536
  const across = 1 - cut(option.cropLeft) - cut(option.cropRight)
  const down = 1 - cut(option.cropTop) - cut(option.cropBottom)
  const width = (picture.u16(28) * (picture.u16(32) || 1000) * across) / 20_000
  const height = (picture.u16(30) * (picture.u16(34) || 1000) * down) / 20_000
  return [`width:${width.toFixed(2)}pt`, `height:${height.toFixed(2)}pt`]
}
