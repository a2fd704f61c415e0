/** What is used here of the PDF library's pictures in its worker. */
export interface PackedPicture {
  image: ByteStream
  width: number
  height: number
  /** bits of each sample */
  bpc: number
  /** samples of each point */
  numComps: number
  colorSpace?: ColorSpace
  /** Whether samples have to be changed first: each is multiplied by its coefficient, and its addend is added. */
  needsDecode?: boolean
  decodeCoefficients?: readonly number[]
  decodeAddends?: readonly number[]
  /** How much can be seen through: a picture of its own, or colours that aren't drawn. */
  readonly smask?: PackedPicture
  readonly mask?: PackedPicture | readonly number[]
  /** of the picture or of its masks, whichever is larger */
  readonly drawWidth: number
  readonly drawHeight: number
}

export interface ColorSpace {
  readonly name: string
  getRgbBuffer(
    source: Uint8Array,
    sourceStart: number,
    count: number,
    target: Uint8Array,
    targetStart: number,
    bits: number,
    alphaBytes: number,
  ): void
}

export interface ByteStream {
  readonly isAsync: boolean
  reset(): void
  getBytes(length?: number): Uint8Array
  asyncGetBytes(): Promise<Uint8Array | null>
  getImageData(length: number): Promise<Uint8Array>
  /** What a browser has made of it, if it can. */
  getTransferableImage(): Promise<ImageBitmap | VideoFrame | null>
  /** For browsers, which can leave out points while they read a photo. */
  fittingSize?: { readonly desiredWidth: number; readonly desiredHeight: number }
}

/** Unpacks what `stream` has. */
export interface InflatingStream extends ByteStream {
  readonly stream: ByteStream
}

/** Adds up the rows of `stream`, which say how they differ from the one before. */
export interface PredictedStream extends ByteStream {
  stream: ByteStream
  readonly predictor: number
  readonly rowBytes: number
  buffer: Uint8Array
  bufferLength: number
  /** Adds a row to the buffer. */
  readBlock(): void
}

/** The library's own classes, which its worker exports nothing of. */
export interface PictureTools {
  readonly Stream: new (bytes: Uint8Array) => ByteStream
  readonly FlateStream: new (...values: never[]) => InflatingStream
  readonly PredictorStream: new (...values: never[]) => PredictedStream
  readonly JpegStream: new (...values: never[]) => ByteStream
  readonly JpxStream: new (...values: never[]) => ByteStream
  readonly rgb: ColorSpace
}
