import { viewOf } from '#common/view-of.ts'

/** The cipher of older OpenDocument files, by its public description. The ciphers' package lacks it. */

const rounds = 16
const subkeyCount = rounds + 2
const boxSize = 256
const wordCount = subkeyCount + 4 * boxSize
const blockSize = 8

/** The subkeys, and behind them the four boxes */
type Tables = Uint32Array<ArrayBuffer>

/** What the tables begin as: the binary digits of pi behind the point, 32 in a word. */
let piWords: Tables | undefined

/** By Machin's formula: pi / 4 = 4 arctan(1/5) - arctan(1/239). */
function computePi(): Tables {
  /** bits that take up the errors of rounding, and are cut off in the end */
  const spare = 64n
  const bits = BigInt(wordCount * 32) + spare
  const one = 1n << bits
  const arctangent = (inverse: bigint) => {
    let [power, sum, sign] = [one / inverse, 0n, 1n]
    for (let odd = 1n; power > 0n; odd += 2n) {
      sum += (sign * power) / odd
      power /= inverse * inverse
      sign = -sign
    }
    return sum
  }
  const pi = 4n * (4n * arctangent(5n) - arctangent(239n))
  const digits = ((pi - 3n * one) >> spare).toString(16).padStart(wordCount * 8, '0')
  return Uint32Array.from({ length: wordCount }, (_, at) =>
    Number.parseInt(digits.slice(at * 8, at * 8 + 8), 16),
  )
}

/** Decrypts what was encrypted in cipher feedback mode, with feedback of whole blocks. */
export function decryptBlowfish(
  key: Uint8Array,
  vector: Uint8Array,
  bytes: Uint8Array,
): Uint8Array {
  const tables = expandKey(key)
  const block = new Uint32Array(2)
  const view = viewOf(vector)
  block[0] = view.getUint32(0)
  block[1] = view.getUint32(4)
  const decrypted = new Uint8Array(bytes.length)
  for (let at = 0; at < bytes.length; at += blockSize) {
    encrypt(tables, block)
    const [left, right] = [block[0]!, block[1]!]
    // The next pad is made from these eight bytes, as they stand in the file.
    block.fill(0)
    for (let index = 0; index < blockSize; index++) {
      const byte = bytes[at + index] ?? 0
      const shift = 24 - 8 * (index % 4)
      const pad = ((index < 4 ? left : right) >>> shift) & 255
      if (at + index < bytes.length) decrypted[at + index] = byte ^ pad
      block[index >> 2]! |= byte << shift
    }
  }
  return decrypted
}

function expandKey(key: Uint8Array): Tables {
  piWords ??= computePi()
  const tables = piWords.slice()
  for (let at = 0; at < subkeyCount; at++) {
    let word = 0
    for (let byte = 0; byte < 4; byte++) word = (word << 8) | key[(at * 4 + byte) % key.length]!
    tables[at]! ^= word
  }
  const block = new Uint32Array(2)
  for (let at = 0; at < wordCount; at += 2) {
    encrypt(tables, block)
    tables.set(block, at)
  }
  return tables
}

function encrypt(tables: Tables, block: Uint32Array): void {
  const mixed = (word: number) => {
    const box = (index: number) =>
      tables[subkeyCount + index * boxSize + ((word >>> (24 - 8 * index)) & 255)]!
    return ((((box(0) + box(1)) >>> 0) ^ box(2)) + box(3)) | 0
  }
  let [left, right] = [block[0]! | 0, block[1]! | 0]
  for (let round = 0; round < rounds; round++) {
    left ^= tables[round]!
    right ^= mixed(left)
    ;[left, right] = [right, left]
  }
  // The last swap is taken back.
  block[0] = right ^ tables[rounds + 1]!
  block[1] = left ^ tables[rounds]!
}
