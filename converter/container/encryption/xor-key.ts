/** Characters of a password that count */
const mostCharacters = 15

/** Given by the format: fills up the key behind a short password. */
const filling = [0xbb, 0xff, 0xff, 0xba, 0xff, 0xff, 0xb9, 0x80, 0, 0xbe, 0x0f, 0, 0xbf, 0x0f, 0]

/** What the oldest way to protect a file makes of a password. */
export interface XorKey {
  /** Both are stored in the file, to tell the right password. */
  readonly key: number
  readonly verifier: number
  /** 16 bytes, which change those of the file in turn. */
  readonly bytes: Uint8Array
}

/** `turn` is by how many bits each byte of the key is turned to the left, which Word and Excel do differently. */
export function makeXorKey(password: string, turn: number): XorKey {
  const characters = Array.from(
    { length: Math.min(password.length, mostCharacters) },
    (_, index) => {
      const code = password.charCodeAt(index)
      // One byte of each character counts: the lower one, unless that is 0.
      return code & 0xff || code >> 8
    },
  )
  const key = keyOf(characters)
  const bytes = Uint8Array.from({ length: 16 }, (_, index) => {
    const own = characters[index] ?? filling[index - characters.length]!
    return turnLeft(own ^ (index & 1 ? key >> 8 : key & 0xff), turn, 8)
  })
  return { key, verifier: verifierOf(characters), bytes }
}

/**
 * A checksum, whose numbers are given by the format: each bit of the password that is set changes the key by the state that
 * belongs to its place.
 */
function keyOf(characters: readonly number[]): number {
  const next = (state: number) => {
    const turned = turnLeft(state, 1, 16)
    return turned & 1 ? turned ^ 0x1020 : turned
  }
  let [key, state, end] = [0, 0x8000, 0xffff]
  for (const character of characters.toReversed()) {
    for (let bit = 0; bit < 8; bit++) {
      state = next(state)
      end = next(end)
      // The highest bit doesn't count.
      if (((character & 0x7f) >> bit) & 1) key ^= state
    }
  }
  return characters.length > 0 ? key ^ end : 0
}

/** Another checksum, with a number that is given by the format, too */
function verifierOf(characters: readonly number[]): number {
  if (characters.length === 0) return 0
  return characters.reduce(
    (sum, character, index) => sum ^ turnLeft(character, index + 1, 15),
    characters.length ^ 0xce4b,
  )
}

function turnLeft(value: number, by: number, width: number): number {
  return ((value << by) | (value >> (width - by))) & ((1 << width) - 1)
}
