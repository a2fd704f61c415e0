import { viewOf } from '#common/view-of.ts'

/** The first bytes of fonts that browsers read: TrueType, OpenType and those of the web. */
const beginnings = new Set([0x00010000, 0x4f54544f, 0x74727565, 0x774f4646, 0x774f4632])

/** The versions of the header that stands before a font in decks */
const headerVersions = new Set([0x00010000, 0x00020001, 0x00020002])
/** Flags of that header */
const packedFlag = 0x4
const maskedFlag = 0x10000000
/** what each byte of a masked font is changed by */
const mask = 0x50

/** Bytes at the beginning of fonts in texts that are scrambled */
const scrambledLength = 32

/**
 * The font in a part of a text or a deck. Undefined for what isn't one, and for those that decks hold in a packed form of
 * their own, which no browser reads. `key` is what the first bytes of those in texts are scrambled with.
 */
export function readFontBytes(
  stored: Uint8Array | undefined,
  key: string | undefined,
): Uint8Array | undefined {
  if (!stored || stored.length < scrambledLength) return undefined
  if (isFont(stored)) return stored
  const bytes = key === undefined ? withoutHeader(stored) : unscramble(stored, key)
  return bytes && isFont(bytes) ? bytes : undefined
}

function isFont(bytes: Uint8Array): boolean {
  return bytes.length > 12 && beginnings.has(viewOf(bytes).getUint32(0))
}

function unscramble(stored: Uint8Array, key: string): Uint8Array | undefined {
  const digits = key.replace(/[^\da-f]/gi, '')
  if (digits.length !== 32) return undefined
  const bytes = stored.slice()
  // The 16 bytes of the key, from the last to the first, change the first 16 of the font, and then the next.
  for (let at = 0; at < scrambledLength; at++) {
    const place = 30 - 2 * (at % 16)
    bytes[at]! ^= Number.parseInt(digits.slice(place, place + 2), 16)
  }
  return bytes
}

function withoutHeader(stored: Uint8Array): Uint8Array | undefined {
  const view = viewOf(stored)
  const size = view.getUint32(4, true)
  const flags = view.getUint32(12, true)
  const isKnown = headerVersions.has(view.getUint32(8, true)) && size < stored.length
  if (!isKnown || flags & packedFlag) return undefined
  const bytes = stored.slice(-size)
  if (flags & maskedFlag) for (let at = 0; at < bytes.length; at++) bytes[at]! ^= mask
  return bytes
}
