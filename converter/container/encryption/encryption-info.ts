import { viewOf } from '#common/view-of.ts'

/** What a file says of its encryption where it names the methods by number. */
export interface EncryptionInfo {
  /** of encryption, by number */
  readonly method: number
  /** bits; 0 for the usual ones of the method */
  readonly keySize: number
  readonly salt: Uint8Array
  /** Tells the right password: 16 bytes, encrypted, and the hash of what they are in the clear. */
  readonly encryptedInput: Uint8Array
  /** with whatever follows it */
  readonly encryptedHash: Uint8Array
}

export function readEncryptionInfo(info: Uint8Array): EncryptionInfo {
  const view = viewOf(info)
  // Version, flags and the length of the methods have 12 bytes, then come the methods, and then what checks a password.
  const check = info.subarray(12 + view.getUint32(8, true))
  return {
    // The salt and the hash each have their length in 4 bytes before them, which is always the same.
    method: view.getUint32(20, true),
    keySize: view.getUint32(28, true),
    salt: check.subarray(4, 20),
    encryptedInput: check.subarray(20, 36),
    encryptedHash: check.subarray(40),
  }
}
