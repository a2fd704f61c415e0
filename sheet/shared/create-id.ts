import { hexDigits } from '#common/hex-digits.ts'

/** A text that nothing else is named by. */
export function createId(): string {
  // Unlike `randomUUID` this also works on pages without a secure address.
  return hexDigits(crypto.getRandomValues(new Uint8Array(16)))
}
