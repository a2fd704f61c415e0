import type { ArtRecord } from '../art/records.ts'

/**
 * Parts with numbers in a row share an entry: the first number in 20 bits and their count in 12, then their places. Numbers begin
 * with 1: a table that is wiped out from some entry on ends with a part 0.
 */
export function* readPlaces({
  content,
}: ArtRecord): Generator<readonly [number: number, at: number]> {
  for (let entry = 0; entry + 4 <= content.length; ) {
    const head = content.u32(entry)
    const [first, count] = [head & 0xf_ffff, head >>> 20]
    if (count === 0) {
      yield [0, 0]
      return
    }
    for (let index = 0; index < count && entry + 8 + index * 4 <= content.length; index++) {
      yield [first + index, content.u32(entry + 4 + index * 4)]
    }
    entry += 4 + count * 4
  }
}
