import type { Size } from '#common/size.ts'
import { copyTransform, type TransformRecord } from './transform-record.ts'

export type PartialSize = Partial<Size>

/** A picture of this size in the middle of its frame, not scaled. */
export function createImageCenter(frame: PartialSize, image: PartialSize): TransformRecord {
  const width = frame.width ? (image.width ?? 0) / frame.width : 0
  const height = frame.height ? (image.height ?? 0) / frame.height : 0
  return { left: (1 - width) / 2, top: (1 - height) / 2, width, height, deg: 0, skewY: 0 }
}

/** From fractions of the frame to the frame's units; `toImageTransform` goes back, which takes a frame with a size. */
export function fromImageTransform(frame: PartialSize, image: TransformRecord): TransformRecord {
  const width = Math.abs(frame.width ?? 0)
  const height = Math.abs(frame.height ?? 0)
  return copyTransform(image, {
    left: image.left * width,
    top: image.top * height,
    width: image.width * width,
    height: image.height * height,
  })
}

export function toImageTransform(frame: PartialSize, absolute: TransformRecord): TransformRecord {
  const width = Math.abs(frame.width ?? 0)
  const height = Math.abs(frame.height ?? 0)
  return copyTransform(absolute, {
    left: absolute.left / width,
    top: absolute.top / height,
    width: absolute.width / width,
    height: absolute.height / height,
  })
}
