/** "Sheet1.A1:Sheet1.B2 'My sheet'.D4" becomes "A1:B2 D4". A name with spaces or dots stands in quotes, which it doubles. */
export function plainRanges(address = ''): string {
  return (address.match(/(?:'(?:[^']|'')*'|[^\s'])+/g) ?? [])
    .map(range =>
      range.replace(/(?:(?<!')'(?:[^']|'')*'|(?<![^:'.])[^:'.]*)\.(?=\$?[A-Z]+\$?\d)/g, ''),
    )
    .join(' ')
}
