import { concatBytes } from '@noble/hashes/utils.js'

export type Hash = (message: Uint8Array) => Uint8Array

/** The password hashed over and over with a counter, so that guessing takes time. */
export function hashPassword(
  hash: Hash,
  salt: Uint8Array,
  password: string,
  rounds: number,
): Uint8Array {
  const first = hash(concatBytes(salt, utf16(password)))
  const message = new Uint8Array(4 + first.length)
  const counter = new DataView(message.buffer)
  message.set(first, 4)
  for (let round = 0; round < rounds; round++) {
    counter.setUint32(0, round, true)
    message.set(hash(message), 4)
  }
  return message.subarray(4)
}

export function littleEndian(number: number): Uint8Array {
  const bytes = new Uint8Array(4)
  new DataView(bytes.buffer).setUint32(0, number, true)
  return bytes
}

export function utf16(text: string): Uint8Array {
  const bytes = new Uint8Array(text.length * 2)
  const view = new DataView(bytes.buffer)
  for (let index = 0; index < text.length; index++) {
    view.setUint16(index * 2, text.charCodeAt(index), true)
  }
  return bytes
}
