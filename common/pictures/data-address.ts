import { base64Bytes } from '../base64-bytes.ts'

/** A multiple of three, so that the pieces join without padding. */
const pieceLength = 24_576

/** The bytes as an address, under a media type. */
export function dataUrl(bytes: Uint8Array, type: string): string {
  let text = `data:${type};base64,`
  for (let at = 0; at < bytes.length; at += pieceLength) {
    // Browsers take ten times as long to spread so many arguments.
    text += btoa(Reflect.apply(String.fromCharCode, null, bytes.subarray(at, at + pieceLength)))
  }
  return text
}

const drawingStart = 'data:image/svg+xml,'

/**
 * An SVG text as an address, without brackets: in the `url(…)` of a fill, one would end the address, and what follows could
 * have the browser fetch something.
 */
export function drawingUrl(svg: string): string {
  return drawingStart + encodeURIComponent(svg).replaceAll('(', '%28').replaceAll(')', '%29')
}

/** Whether it was made by `drawingUrl`: the browser shows what it holds without a wait. */
export function isDrawingUrl(address: string): boolean {
  return address.startsWith(drawingStart)
}

/** Characters before the data: a type and a few parameters. What follows may be megabytes, and is left alone. */
const longestHead = 1000

/** What a `data:` address holds. Undefined for others, and for those that can't be read. */
export function readDataUrl(
  address: string,
): { readonly type: string; readonly bytes: Uint8Array<ArrayBuffer> } | undefined {
  // Browsers skip line breaks and tabs wherever they stand.
  const [head, type = '', parameters = ''] =
    /^\s*data:([^;,]*)([^,]*),/i.exec(address.slice(0, longestHead).replace(/[\t\n\r]/g, '')) ?? []
  if (head === undefined) return undefined
  const data = address.slice(address.indexOf(',') + 1)
  const bytes = /;\s*base64\s*$/i.test(parameters) ? bytesOfBase64(data) : bytesOfText(data)
  return bytes && { type: type.trim().toLowerCase(), bytes }
}

function bytesOfBase64(data: string): Uint8Array<ArrayBuffer> | undefined {
  try {
    return base64Bytes(data.includes('%') ? decodeURIComponent(data) : data)
  } catch {
    return undefined
  }
}

/** The escapes stand for bytes, in whatever character set. */
function bytesOfText(data: string): Uint8Array<ArrayBuffer> {
  const bytes = new TextEncoder().encode(data)
  let length = 0
  for (let at = 0; at < bytes.length; at++) {
    const code = bytes[at] === 0x25 ? hexAt(bytes, at + 1) : undefined
    bytes[length++] = code ?? bytes[at]!
    if (code !== undefined) at += 2
  }
  return bytes.slice(0, length)
}

function hexAt(bytes: Uint8Array, at: number): number | undefined {
  const digits = String.fromCharCode(...bytes.subarray(at, at + 2))
  return /^[\da-f]{2}$/i.test(digits) ? Number.parseInt(digits, 16) : undefined
}
