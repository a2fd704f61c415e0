/** "Sheet1.A1:Sheet1.B2 Sheet1.D4" without the sheet. */
export function plainRanges(address = ''): string {
  return (address.match(/(?:'(?:[^']|'')*'|[^\s'])+/g) ?? [])
    .map(range =>
      range.replace(/(?:(?<!')'(?:[^']|'')*'|(?<![^:'.])[^:'.]*)\.(?=\$?[A-Z]+\$?\d)/g, ''),
    )
    .join(' ')
}
