/** The start of a part, its size, two bytes for the version, and what the part is: a sheet. */
const start = [0x09, 0x08]
const sheetPart = 0x10

/** Whether the records of a single sheet are the whole file, as short scripts write them. */
export function isBareSheet(bytes: Uint8Array): boolean {
  return start.every((byte, at) => bytes[at] === byte) && bytes[2]! >= 8 && bytes[6] === sheetPart
}
