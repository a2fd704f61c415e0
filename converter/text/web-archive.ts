import { base64Bytes } from '#common/base64-bytes.ts'

/** What stands in a web archive beside the page, and the page itself. */
export interface ArchivePart {
  readonly type: string
  /** its address, if it has one */
  readonly location: string
  /** by which others refer to it, if they do so */
  readonly id: string
  readBytes(): Uint8Array<ArrayBuffer>
  readText(): string
}

/** The parts of a web archive, a mail-like text; none for any other text. */
export function partsOfWebArchive(text: string): ArchivePart[] {
  if (!/^(?:MIME-Version|Content-Type|From|Subject|Date|Message-ID):/i.test(text)) return []
  const boundary = /boundary="?([^"\r\n;]+)/i.exec(text)?.[1]
  const parts = boundary ? text.split(`--${boundary}`) : [text]
  return parts.flatMap(part => readPart(part) ?? [])
}

function readPart(part: string): ArchivePart | undefined {
  const start = part.trimStart()
  const [gap] = /\r?\n\r?\n/.exec(start) ?? []
  if (!gap) return undefined
  const end = start.indexOf(gap)
  const body = start.slice(end + gap.length)
  // Long headers go on in the next line.
  const headers = start.slice(0, end).replace(/\r?\n[ \t]+/g, ' ')
  const [, type = ''] = /^Content-Type:\s*([^\s;]+)/im.exec(headers) ?? []
  const [, encoding = ''] = /^Content-Transfer-Encoding:\s*([\w-]+)/im.exec(headers) ?? []
  const [, location = ''] = /^Content-Location:\s*(\S+)/im.exec(headers) ?? []
  const [, id = ''] = /^Content-ID:\s*<?([^\s>]+)/im.exec(headers) ?? []
  const [, charset = 'utf-8'] = /charset="?([\w-]+)/i.exec(headers) ?? []
  const code = encoding.toLowerCase()
  return {
    type: type.toLowerCase(),
    location,
    id,
    readBytes: () => decode(body, code),
    readText: () => readText(body, code, charset),
  }
}

/**
 * Some programs say that a text is quoted-printable, but leave letters beyond ASCII as they are. These were decoded
 * with the whole file, so only the rest is.
 */
function readText(body: string, code: string, charset: string): string {
  if (code === 'base64') return textOf(decode(body, code), charset)
  if (code !== 'quoted-printable') return body
  return body.replace(/\p{ASCII}+/gu, part =>
    part.includes('=') ? textOf(decode(part, code), charset) : part,
  )
}

function decode(body: string, encoding: string): Uint8Array<ArrayBuffer> {
  if (encoding === 'base64') return base64Bytes(wholeBytes(body.replace(/[^A-Za-z\d+/]/g, '')))
  const characters = body
    .replace(/=[ \t]*\r?\n/g, '')
    .replace(/=([\da-f]{2})/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16)))
  return Uint8Array.from(characters, character => character.charCodeAt(0))
}

/** A letter too many, as in damaged files, is no byte. */
const wholeBytes = (letters: string): string =>
  letters.length % 4 === 1 ? letters.slice(0, -1) : letters

function textOf(bytes: Uint8Array, charset: string): string {
  try {
    return new TextDecoder(charset).decode(bytes)
  } catch {
    return new TextDecoder().decode(bytes)
  }
}
