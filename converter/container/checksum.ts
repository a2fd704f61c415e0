/** What each value of a byte adds */
const steps = Uint32Array.from({ length: 256 }, (_, value) => {
  let sum = value
  for (let bit = 0; bit < 8; bit++) sum = (sum >>> 1) ^ (sum & 1 ? 0xedb88320 : 0)
  return sum
})

/** What an archive has of each of its entries, to tell whether they are as they were. */
export function checksumOf(bytes: Uint8Array): number {
  let sum = 0xffffffff
  for (const byte of bytes) sum = (sum >>> 8) ^ steps[(sum ^ byte) & 0xff]!
  return ~sum >>> 0
}
