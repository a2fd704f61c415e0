import type { Size } from '#common/size.ts'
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

interface ObjectPicture {
  readonly metafile: Uint8Array
  /** EMU */
  readonly size: Size
}

/**
 * The pictures of objects that were put into the text before 1997. Each stands in the object's own folder until a newer
 * program saves the text.
 */
export class ObjectPictures {
  readonly #objects: StreamFolder | undefined
  readonly #media: Media
  /** By the object's number: thousands of characters may stand for the same one. */
  readonly #pictures = new Map<number, ObjectPicture | undefined>()

  constructor(objects: StreamFolder | undefined, media: Media) {
    this.#objects = objects
    this.#media = media
  }

  /** `part` is the one that shows it. */
  elementOf(object: number, part: string): XmlElement | undefined {
    if (!this.#pictures.has(object)) this.#pictures.set(object, this.#read(object))
    const picture = this.#pictures.get(object)
    if (!picture) return undefined
    const { metafile, size } = picture
    const read = () => ({ bytes: metafile, extension: 'wmf' })
    const id = this.#media.idOf(part, `object ${object}`, read)
    return id === undefined ? undefined : linePicture(id, size)
  }

  #read(object: number): ObjectPicture | undefined {
    const folder = this.#objects?.folder(`_${object}`)
    const metafile = folder?.read('\u0003META')
    const look = folder?.read('\u0003PIC')
    if (!metafile || !look) return undefined
    const view = new BinaryView(look)
    return {
      metafile: metafile.subarray(headSize),
      size: {
        width: emuFromTwips(view.u32(widthPlace)),
        height: emuFromTwips(view.u32(heightPlace)),
      },
    }
  }
}
