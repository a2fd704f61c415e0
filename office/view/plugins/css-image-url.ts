/** The address as a CSS image. It may be one already, such as a value that was read from a style. */
export function toCssImageUrl(address: string): string {
  const inner = /^\s*url\s*\((.*)\)\s*$/is.exec(address)?.[1]?.trim()
  const url = inner === undefined ? address : unquote(inner)
  // Part of the address can come from a name in the file. Line breaks mean nothing in an address, but
  // would end the text.
  return `url("${url.replace(/[\n\r\f]/g, '').replace(/["\\]/g, '\\$&')}")`
}

function unquote(text: string): string {
  const quoted = /^(["'])(.*)\1$/s.exec(text)?.[2]
  return quoted === undefined ? text : quoted.replace(/\\(["'\\])/g, '$1')
}
