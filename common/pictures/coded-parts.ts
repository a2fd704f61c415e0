import { type CodedPart, unknownPart } from './coded-size.ts'

/** Kinds of boxes, each the four letters of its name: data, places of items, and places of frames in 4 and in 8 bytes */
const idat = 0x6964_6174
const iloc = 0x696c_6f63
const stco = 0x7374_636f
const co64 = 0x636f_3634

/**
 * Tables of places. A picture has one, and one that moves another for each of its few tracks. What seems to be a table may go on to
 * the end, so many of them would take minutes.
 */
const mostTables = 10

/** Where the bits of an AVIF file begin, by the boxes between `start` and `end` that describe them. */
export function* codedParts(
  view: DataView,
  start: number,
  end: number,
): Generator<CodedPart | typeof unknownPart> {
  const wordsAt = (word: number) => [...findWords(view, start, end, word)]
  const [items, frames, farFrames] = [wordsAt(iloc), wordsAt(stco), wordsAt(co64)]
  if (items.length + frames.length + farFrames.length > mostTables) {
    yield unknownPart
    return
  }
  // Behind its kind, a box of places has its version; those of frames have nothing else in these four bytes.
  const [data = 0] = wordsAt(idat)
  for (const at of items) yield* locateItems(new Numbers(view, at + 4, end), data + 4)
  for (const at of frames) yield* locateFrames(new Numbers(view, at + 8, end), 4)
  for (const at of farFrames) yield* locateFrames(new Numbers(view, at + 8, end), 8)
}

function* findWords(view: DataView, start: number, end: number, word: number): Generator<number> {
  for (let at = start; at + 16 <= end; at++) if (view.getUint32(at) === word) yield at
}

/** Each item may be in several places, `data` being where those in the description itself are. */
function* locateItems(numbers: Numbers, data: number): Generator<CodedPart> {
  const version = numbers.take(4) >>> 24
  // Each byte holds two numbers of four bits: how many bytes the numbers of one kind have.
  const [placeSizes, baseSizes] = [numbers.take(1), numbers.take(1)]
  const [placeSize, lengthSize] = [placeSizes >> 4, placeSizes & 15]
  const [baseSize, indexSize] = [baseSizes >> 4, version > 0 ? baseSizes & 15 : 0]
  const idSize = version < 2 ? 2 : 4
  for (let items = numbers.take(idSize); items > 0 && numbers.hasMore; items--) {
    numbers.take(idSize) // its id
    const isInside = version > 0 && (numbers.take(2) & 15) === 1
    numbers.take(2) // the file that it is in, which is this one
    const base = numbers.take(baseSize) + (isInside ? data : 0)
    for (let left = numbers.take(2); left > 0 && numbers.hasMore; left--) {
      numbers.take(indexSize)
      const start = base + numbers.take(placeSize)
      const length = numbers.take(lengthSize)
      yield left > 1 && length > 0 ? { start, end: start + length } : { start }
      // Without sizes, all places are the same.
      if (placeSize + lengthSize === 0) left = 1
    }
  }
}

/** Of moving pictures. */
function* locateFrames(numbers: Numbers, placeSize: number): Generator<CodedPart> {
  for (let left = numbers.take(4); left > 0 && numbers.hasMore; left--) {
    yield { start: numbers.take(placeSize) }
  }
}

/** Numbers of any size, one after the other. */
class Numbers {
  constructor(
    private readonly view: DataView,
    private at: number,
    private readonly end: number,
  ) {}

  get hasMore(): boolean {
    return this.at < this.end
  }

  take(size: number): number {
    let value = 0
    for (let left = size; left > 0; left--, this.at++) {
      value = 256 * value + (this.at < this.end ? this.view.getUint8(this.at) : 0)
    }
    return value
  }
}
