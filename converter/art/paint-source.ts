import type { BinaryView } from '../container/binary-view.ts'
import type { StoredPicture } from './stored-picture.ts'

/** What the paint of shapes refers to. */
export interface PaintSource {
  /** "rrggbb" of the colours that files name by number */
  readonly colors: readonly string[]
  /** The relationship id of a picture, counted from 1. */
  pictureId(number: number): string | undefined
  /** The relationship id of a picture that a shape stores itself, as a record. */
  ownPictureId?(picture: BinaryView): string | undefined
  /** The picture of this number, counted from 1. */
  pictureOf(number: number): StoredPicture | undefined
}
