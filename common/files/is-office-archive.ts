import { hexDigits } from '../hex-digits.ts'

/** Zip files, and the compound files of older office programs. */
const signatures = ['504b0304', 'd0cf11e0']

/** Whether a file is packed as office files are. No text begins like that. */
export function isOfficeArchive(bytes: Uint8Array): boolean {
  return signatures.includes(hexDigits(bytes.subarray(0, 4)))
}
