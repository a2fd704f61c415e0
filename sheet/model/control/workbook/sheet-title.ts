// XML forbids or discourages these characters, even escaped, and a workbook must be able to be saved as an office file.
// The last ones are halves of pairs: with the flag "u" they only match where the other half is missing.
const forbidden =
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what it removes
  /[\u0000-\u0008\u000b\u000c\u000e-\u001f\u007f-\u0084\u0086-\u009f\ufffe\uffff\ud800-\udfff]/gu

export function cleanSheetTitle(title: string): string {
  return title.replace(forbidden, '')
}
