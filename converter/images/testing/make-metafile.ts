import { placeableKey } from '../image-kind.ts'

/** For tests: an old metafile of 100 x 100 units, from records of a type and words of two bytes. */
export function makeWmf(
  records: readonly (readonly [type: number, ...words: number[]])[],
): Uint8Array {
  const placeable = [...longWords(placeableKey), 0, 0, 0, 100, 100, 96, 0, 0, 0]
  const header = [1, 9, 0x300, 0, 0, 9, 0, 0, 0]
  const body = [...records, [0]].flatMap(([type, ...words]) => [
    ...longWords(words.length + 3),
    type!,
    ...words,
  ])
  return new Uint8Array(Uint16Array.from([...placeable, ...header, ...body]).buffer)
}

/** For tests: an enhanced metafile of 100 x 100 pixels, from records of a type and long numbers. */
export function makeEmf(
  records: readonly (readonly [type: number, ...numbers: number[]])[],
): Uint8Array {
  const header = [0, 0, 100, 100, 0, 0, 1000, 1000, 0x464d_4520, 0x10000, 0, 0, 0, 0, 0, 0]
  const device = [1000, 1000, 100, 100]
  const body = [[1, ...header, ...device], ...records, [14, 0, 0, 20]].flatMap(
    ([type, ...numbers]) => [type!, numbers.length * 4 + 8, ...numbers],
  )
  return new Uint8Array(Int32Array.from(body).buffer)
}

/** For tests: a drawing of an older Mac, of 100 x 100 points, from its commands in words. */
export function makePict(commands: readonly (readonly number[])[]): Uint8Array {
  const head = [0, 0, 0, 100, 100, 0x11, 0x2ff, 0xc00, ...new Array(12).fill(0)]
  const words = [...head, ...commands.flat(), 0xff]
  return Uint8Array.from(words.flatMap(word => [(word >> 8) & 255, word & 255]))
}

/** A color or another number of four bytes as two words. */
export function longWords(number: number): [low: number, high: number] {
  return [number & 0xffff, number >>> 16]
}
