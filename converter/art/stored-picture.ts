import { unzlibSync } from 'fflate'
import type { BinaryView } from '../container/binary-view.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { bmpOfBitmap } from '../images/bmp.ts'
import { mostPictureBytes } from '../images/most-picture-bytes.ts'
import {
  type ArtRecord,
  metafileHeadSize,
  metafileRecord,
  pictureIdSize,
  readRecord,
  recordType,
} from './records.ts'

/** A picture as a file of its own. */
export interface StoredPicture {
  /** To be asked for once: metafiles are unpacked each time. */
  readonly bytes: Uint8Array
  readonly extension: string
}

type PictureReader = (content: BinaryView, budget: ReadingBudget) => StoredPicture | undefined

const asItIs =
  (extension: string): PictureReader =>
  // One byte stands before the picture.
  content => ({ bytes: content.from(1).bytes, extension })

/** in the head of a metafile: 0 where it is packed */
const packingOffset = 32

/** Metafiles are packed, behind a head that says how large they are. */
const metafile =
  (extension: string): PictureReader =>
  (content, budget) => {
    const packed = content.from(metafileHeadSize).bytes
    if (content.u8(packingOffset) !== 0) return { bytes: packed, extension }
    const size = content.u32(0)
    if (size > mostPictureBytes) return undefined
    budget.unpack(size)
    return {
      extension,
      // Only once it is asked for: the page is shown before its pictures.
      get bytes() {
        return unzlibSync(packed, { out: new Uint8Array(size) })
      },
    }
  }

const pictureReaders: ReadonlyMap<number, PictureReader> = new Map([
  [metafileRecord.emf, metafile('emf')],
  [metafileRecord.wmf, metafile('wmf')],
  [metafileRecord.pict, metafile('pict')],
  [0xf01d, asItIs('jpeg')],
  [0xf01e, asItIs('png')],
  [0xf01f, content => ({ bytes: bmpOfBitmap(content.from(1).bytes), extension: 'bmp' })],
  [0xf029, asItIs('tiff')],
  [0xf02a, asItIs('jpeg')],
])

/** of an entry in the list of pictures */
const entrySize = 36
const placeOffset = 28
const nameLengthOffset = 33

/**
 * Reads the record of a picture, or an entry in the list of pictures. An entry may leave the picture
 * itself in `stream`. Undefined for kinds that nobody shows.
 */
export function readStoredPicture(
  record: ArtRecord | undefined,
  stream: BinaryView,
  budget: ReadingBudget,
): StoredPicture | undefined {
  if (!record) return undefined
  if (record.type !== recordType.picture) {
    // Pictures that were changed also keep the id of the original.
    const ids = record.instance & 1 ? 2 : 1
    return pictureReaders.get(record.type)?.(record.content.from(ids * pictureIdSize), budget)
  }
  const { content } = record
  const inner =
    readRecord(content, entrySize + content.u8(nameLengthOffset)) ??
    readRecord(stream, content.u32(placeOffset))
  return inner?.type === recordType.picture ? undefined : readStoredPicture(inner, stream, budget)
}
