import { hexDigits } from '#common/hex-digits.ts'
import { createCanvasRenderingContext2D } from './canvas.ts'

export interface ColorOptions {
  /** accept only colours of 6 or 8 hexadecimal digits, which is faster */
  readonly simple?: boolean
  /** with two digits of alpha or without; "hex" when absent */
  readonly format?: 'hex' | 'hexa'
  /** gives null for a colour that can't be seen; with "hexa", only for the word "transparent" */
  readonly disableTransparent?: boolean
}

/**
 * A CSS colour in lower-case hexadecimal digits, or "transparent"; null for what isn't a colour.
 */
export function normalizeColor(value: unknown, options: ColorOptions = {}): string | null {
  if (typeof value !== 'string' || !value) return null
  const transparent = options.disableTransparent ? null : 'transparent'
  if (value === 'transparent') return transparent

  const isBare = /^(?:[\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/i.test(value)
  const color = (isBare ? `#${value}` : value).toLowerCase()
  const hexa = options.simple ? readHex(color) : readColor(color)
  if (!hexa || options.format === 'hexa') return hexa
  return hexa.endsWith('00') ? transparent : hexa.slice(0, 7)
}

function readHex(color: string): string | null {
  return /^#(?:[\da-f]{6}|[\da-f]{8})$/.test(color) ? color.padEnd(9, 'f') : null
}

let reader: ReturnType<typeof createCanvasRenderingContext2D> | undefined

/** Browsers also know the colours of the reader's own screen ("windowtext") and of the text around. */
const foreignColor =
  /text$|^-|accent|background|border|button|canvas|caption|current|field|highlight|mark|menu|scrollbar|selected|threed|window|workspace/

/** Colours in other words than hexadecimal digits, which documents rarely have, are the browser's to read. */
function readColor(text: string): string | null {
  const hexa = readHex(text)
  if (hexa || foreignColor.test(text.trim())) return hexa
  reader ??= createCanvasRenderingContext2D()
  if (!reader) return null
  // Setting what isn't a colour changes nothing: then each of these two comes back as it was.
  const [black, white] = ['#000000', '#ffffff'].map(before => {
    reader!.fillStyle = before
    reader!.fillStyle = text
    return reader!.fillStyle
  })
  return black === white ? toHexa(black!) : null
}

/** Of a colour as a canvas writes it: "#rrggbb", or "rgba(r, g, b, alpha)" for one that is seen through. */
function toHexa(color: string): string | null {
  if (color.startsWith('#')) return readHex(color)
  if (!color.startsWith('rgba(')) return null
  const [red = 0, green = 0, blue = 0, alpha = 0] = color.match(/[\d.]+/g)!.map(Number)
  const bytes = [red, green, blue, Math.round(alpha * 255)]
  return `#${hexDigits(bytes)}`
}
