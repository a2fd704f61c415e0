import { wordAt } from './word-at.ts'

interface PngChunk {
  /** such as "IDAT" */
  readonly name: string
  /** where its content begins */
  readonly start: number
  readonly length: number
}

const signatureLength = 8
/** Length and name stand before the content of a chunk, and a sum behind it: 4 bytes each. */
const aroundContent = 12

/** The chunks that a PNG file consists of. Of the last one, a file that is cut short holds less than its length says. */
export function* pngChunks(view: DataView): Generator<PngChunk> {
  let at = signatureLength
  while (at + aroundContent < view.byteLength) {
    const length = view.getUint32(at)
    yield { name: wordAt(view, at + 4), start: at + 8, length }
    at += length + aroundContent
  }
}
