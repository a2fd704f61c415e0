import { viewOf } from '#common/view-of.ts'
import type { StreamFile } from '../stream-file.ts'

/** What a password opens. */
export interface Lock {
  /** The key to the file's content, or null when the password is wrong. Takes up to seconds. */
  keyFor(password: string): Uint8Array | null
}

/** How one file is encrypted. */
export interface Encryption extends Lock {
  decrypt(content: Uint8Array, key: Uint8Array): Uint8Array
}

/** How the streams of an older file are encrypted. */
export interface StreamEncryption extends Lock {
  /** The file in the clear. */
  open(key: Uint8Array): StreamFile
}

/** bytes before the encrypted content, which tell its length */
const lengthSize = 8

/** The encrypted content, and its length without the padding. */
export function splitContent(content: Uint8Array): { encrypted: Uint8Array; length: number } {
  const view = viewOf(content)
  const whole = content.subarray(lengthSize)
  return {
    // Some programs leave half a block at the end.
    encrypted: whole.subarray(0, whole.length - (whole.length % 16)),
    length: Number(view.getBigUint64(0, true)),
  }
}
