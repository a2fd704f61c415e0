import { concatBytes } from '@noble/hashes/utils.js'
import { utf16Bytes } from '../little-endian.ts'

export type Hash = (message: Uint8Array) => Uint8Array

/** The password hashed over and over with a counter, so that guessing takes time. */
export function hashPassword(
  hash: Hash,
  salt: Uint8Array,
  password: string,
  rounds: number,
): Uint8Array {
  const first = hash(concatBytes(salt, utf16Bytes(password)))
  const message = new Uint8Array(4 + first.length)
  const counter = new DataView(message.buffer)
  message.set(first, 4)
  for (let round = 0; round < rounds; round++) {
    counter.setUint32(0, round, true)
    message.set(hash(message), 4)
  }
  return message.subarray(4)
}
