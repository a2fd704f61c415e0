/** by the numbers that files have for them */
const errorTexts: ReadonlyMap<number, string> = new Map([
  [0x00, '#NULL!'],
  [0x07, '#DIV/0!'],
  [0x0f, '#VALUE!'],
  [0x17, '#REF!'],
  [0x1d, '#NAME?'],
  [0x24, '#NUM!'],
  [0x2a, '#N/A'],
])

/** What a cell shows for this error. Newer ones, which such files can't name, are stored as "#N/A". */
export function errorText(code: number): string {
  return errorTexts.get(code) ?? '#N/A'
}
