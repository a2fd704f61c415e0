/** The type of the record that begins a sheet, in the order of its bytes */
const startType = [0x09, 0x08]
/** bytes that this record has at least, behind its type and size */
const leastSize = 8
/** the kind of part that has cells */
const sheetPart = 0x10

/** Whether the records of a single sheet are the whole file, as short scripts write them. */
export function isBareSheet(bytes: Uint8Array): boolean {
  // The first record has its type, its size, the version and the kind of part that it begins, in two bytes each.
  const [size, , , , part] = bytes.subarray(2)
  return (
    startType.every((byte, at) => bytes[at] === byte) && size! >= leastSize && part === sheetPart
  )
}
