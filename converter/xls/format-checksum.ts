/** the polynomial that the sum is a remainder of, without its highest bit */
const divisor = 0xaf

/** what each byte adds */
const table = Array.from({ length: 256 }, (_, index) => {
  let value = index << 24
  for (let bit = 0; bit < 8; bit++) value = value < 0 ? (value << 1) ^ divisor : value << 1
  return value & 0xffff
})

/**
 * Adds the format of a cell to the checksum of those before it. Programs before 2007 change formats, but keep the
 * additions of later ones: where the sum has changed, these no longer belong to the formats.
 */
export function addToChecksum(checksum: number, bytes: Uint8Array): number {
  let sum = checksum
  for (const byte of bytes) sum = (sum << 8) ^ table[(sum >>> 24) ^ byte]!
  return sum >>> 0
}
