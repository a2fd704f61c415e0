import type { Media } from '../art/media.ts'
import { linePicture } from '../art/text-drawing.ts'
import { BinaryView } from '../container/binary-view.ts'
import type { StreamFolder } from '../container/stream-file.ts'
import { emuFromTwips } from '../drawing/units.ts'
import type { XmlElement } from '../xml/xml-element.ts'

/** bytes before the metafile, which say how large it is */
const headSize = 8
/** where an object's size stands, in twips */
const [widthPlace, heightPlace] = [20, 24]

/**
 * The picture of an object that was put into the text before 1997. It stands in the object's own folder until a newer
 * program saves the text.
 */
export function objectPicture(
  objects: StreamFolder | undefined,
  object: number,
  part: string,
  media: Media,
): XmlElement | undefined {
  const folder = objects?.folder(`_${object}`)
  const metafile = folder?.read('\u0003META')
  const look = folder?.read('\u0003PIC')
  if (!metafile || !look) return undefined
  const picture = () => ({ bytes: metafile.subarray(headSize), extension: 'wmf' })
  const id = media.idOf(part, `object ${object}`, picture)
  const [width, height] = [widthPlace, heightPlace].map(at => new BinaryView(look).u32(at))
  if (id === undefined) return undefined
  return linePicture(id, { width: emuFromTwips(width!), height: emuFromTwips(height!) })
}
