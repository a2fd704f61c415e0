import type { Size } from '../size.ts'

/** Where AV1 bits begin. A picture may lie in several places of its file: all but the last one have an end. */
export interface CodedPart {
  readonly start: number
  readonly end?: number
}

/** Stands for places that would take too long to find. The picture then counts as the largest. */
export const unknownPart = 'unknown'

/** No picture can be larger. */
const largest: Size = { width: 2 ** 16, height: 2 ** 16 }

const sequenceKind = 1

/**
 * The largest picture that the AV1 bits of a file say to hold: browsers unpack all of it, and only then make it as
 * small as the file says elsewhere.
 */
export function codedSize(
  bytes: Uint8Array,
  parts: Iterable<CodedPart | typeof unknownPart>,
): Size {
  let [width, height] = [0, 0]
  // Parts may lie over each other any number of times.
  const isRead = new Uint8Array(bytes.length)
  for (const part of parts) {
    if (part === unknownPart) return largest
    const { start, end } = part
    for (let at = start; at < bytes.length && !isRead[at]; ) {
      if (at === end) break
      isRead[at] = 1
      const bits = new Bits(bytes, at)
      const isForbidden = bits.take(1) === 1
      const kind = bits.take(4)
      const hasExtension = bits.take(1)
      const hasLength = bits.take(1)
      if (isForbidden) break
      bits.take(1 + 8 * hasExtension)
      const length = hasLength ? bits.takeLength() : 0
      const next = bits.byte + length
      // Programs never cut a unit in two: it may be done to hide a larger size.
      if (end !== undefined && next > end) return largest
      if (kind === sequenceKind) {
        const size = readSequenceSize(bits)
        width = Math.max(width, size.width)
        height = Math.max(height, size.height)
      }
      if (!hasLength) break
      at = next
    }
  }
  return { width, height }
}

function readSequenceSize(bits: Bits): Size {
  // the profile, and whether the picture stands still
  bits.take(4)
  const isReduced = bits.take(1)
  // its level
  if (isReduced) bits.take(5)
  else skipOperatingPoints(bits)
  // how many bits the width and the height have
  const [across, down] = [bits.take(4) + 1, bits.take(4) + 1]
  return { width: bits.take(across) + 1, height: bits.take(down) + 1 }
}

/** How pictures follow each other, and how fast a reader has to be. */
function skipOperatingPoints(bits: Bits): void {
  let delayLength = 0
  const hasTiming = bits.take(1)
  if (hasTiming) {
    // two numbers of 32 bits: how long a picture lasts
    bits.take(64)
    const isEven = bits.take(1)
    if (isEven) bits.skipUnary()
    const hasModel = bits.take(1)
    if (hasModel) {
      delayLength = bits.take(5) + 1
      // a number of 32 bits, and two lengths
      bits.take(42)
    }
  }
  const hasDelays = bits.take(1)
  for (let left = bits.take(5); left >= 0; left--) {
    // the layers of the picture that it is for
    bits.take(12)
    const level = bits.take(5)
    // Only higher levels say which of two tiers they are of.
    if (level > 7) bits.take(1)
    if (delayLength > 0 && bits.take(1)) bits.take(2 * delayLength + 1)
    if (hasDelays && bits.take(1)) bits.take(4)
  }
}

/** Bits from the highest of each byte on, and zeros beyond the end. */
class Bits {
  #at: number

  constructor(
    private readonly bytes: Uint8Array,
    start: number,
  ) {
    this.#at = 8 * start
  }

  /** The byte that comes next */
  get byte(): number {
    return Math.ceil(this.#at / 8)
  }

  take(count: number): number {
    let value = 0
    for (let left = count; left > 0; left--, this.#at++) {
      const bit = ((this.bytes[Math.floor(this.#at / 8)] ?? 0) >> (7 - (this.#at % 8))) & 1
      value = 2 * value + bit
    }
    return value
  }

  /** Seven bits a byte, the lowest first. The eighth says that more follow. */
  takeLength(): number {
    let value = 0
    for (let place = 0; place < 8; place++) {
      const byte = this.take(8)
      value += (byte & 0x7f) * 128 ** place
      if (byte < 0x80) break
    }
    return value
  }

  /** As many zeros as bits follow the one behind them */
  skipUnary(): void {
    let zeros = 0
    while (zeros < 32 && !this.take(1)) zeros += 1
    if (zeros < 32) this.take(zeros)
  }
}
