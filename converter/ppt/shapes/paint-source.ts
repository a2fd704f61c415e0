import type { PaintSource } from '../../art/paint-source.ts'
import { readRecord } from '../../art/records.ts'
import { readStoredPicture } from '../../art/stored-picture.ts'
import { attempt } from '../../attempt.ts'
import type { PageSource } from '../page-source.ts'

/** What shapes and backgrounds of a page are painted with. */
export function paintSource({ deck, part, look }: PageSource): PaintSource {
  const read = (number: number) =>
    readStoredPicture(deck.document.pictures[number - 1], deck.stored.pictures, deck.budget)
  return {
    colors: look.colors,
    pictureId: number => deck.media.idOf(part, String(number), () => read(number)),
    // A picture that stands in the shape itself is known by its place in the file.
    ownPictureId: picture =>
      deck.media.idOf(part, `own ${picture.bytes.byteOffset}`, () =>
        readStoredPicture(readRecord(picture, 0), deck.stored.pictures, deck.budget),
      ),
    pictureOf: number => attempt('A picture', () => read(number)),
  }
}
