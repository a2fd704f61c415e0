import type {
  ByteStream,
  InflatingStream,
  PictureTools,
  PredictedStream,
} from './packed-picture.ts'

/**
 * Bytes that are unpacked in one go, and become a thousand times as many at most: a browser keeps all that comes of
 * them until it is taken.
 */
const packedPiece = 8192

/** Gives the bytes of a picture in pieces where its format allows that, and in one of `length` otherwise. */
export async function* unpackPicture(
  stream: ByteStream,
  length: number,
  { Stream, FlateStream, PredictorStream }: PictureTools,
): AsyncGenerator<Uint8Array, void> {
  if (stream instanceof FlateStream && stream.isAsync) {
    yield* inflate(stream)
  } else if (
    stream instanceof PredictorStream &&
    stream.stream instanceof FlateStream &&
    stream.stream.isAsync
  ) {
    yield* addRowsUp(stream, inflate(stream.stream), Stream)
  } else {
    stream.reset()
    yield await stream.getImageData(length)
  }
}

async function* inflate({ stream }: InflatingStream): AsyncGenerator<Uint8Array, void> {
  stream.reset()
  const packed = (stream.isAsync && (await stream.asyncGetBytes())) || stream.getBytes()
  let at = 0
  const pieces = new ReadableStream<BufferSource>({
    pull(controller) {
      controller.enqueue(packed.slice(at, at + packedPiece))
      at += packedPiece
      if (at >= packed.length) controller.close()
    },
  })
  const reader = pieces.pipeThrough(new DecompressionStream('deflate')).getReader()
  try {
    for (;;) {
      const { value } = await reader.read()
      if (!value) return
      yield value
    }
  } catch {
    // Some files are damaged. What came before is there.
  } finally {
    // Nobody may want the rest.
    reader.cancel().catch(() => {})
  }
}

/** The library's own method adds each row to the one before. Only the last one is kept. */
async function* addRowsUp(
  rows: PredictedStream,
  pieces: AsyncIterable<Uint8Array>,
  Stream: PictureTools['Stream'],
): AsyncGenerator<Uint8Array, void> {
  const { stream, rowBytes, predictor } = rows
  // With any other predictor, each row begins with a byte that tells how it is to be added.
  const length = rowBytes + (predictor === 2 ? 0 : 1)
  rows.bufferLength = 0
  try {
    for await (const row of splitRows(pieces, length)) {
      rows.stream = new Stream(row)
      rows.readBlock()
      const { buffer, bufferLength } = rows
      buffer.copyWithin(0, bufferLength - rowBytes, bufferLength)
      rows.bufferLength = rowBytes
      yield buffer.subarray(0, rowBytes)
    }
  } finally {
    rows.stream = stream
    rows.bufferLength = 0
  }
}

/** All rows that are whole. Each is gone when the next one comes. */
export async function* splitRows(
  pieces: AsyncIterable<Uint8Array>,
  length: number,
): AsyncGenerator<Uint8Array, void> {
  const row = new Uint8Array(length)
  let filled = 0
  for await (const piece of pieces) {
    for (let at = 0; at < piece.length; ) {
      const part = piece.subarray(at, at + length - filled)
      row.set(part, filled)
      at += part.length
      filled += part.length
      if (filled < length) break
      filled = 0
      yield row
    }
  }
}
