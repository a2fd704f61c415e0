/** The HTML pages in a web archive, a mail-like text of several parts; none for any other text. */
export function* pagesInWebArchive(text: string): Generator<string, undefined> {
  if (!/^(?:MIME-Version|Content-Type|From|Subject|Date):/i.test(text)) return
  const boundary = /boundary="?([^"\r\n;]+)/i.exec(text)?.[1]
  const parts = boundary ? text.split(`--${boundary}`) : [text]
  for (const part of parts) {
    const [headers = '', ...paragraphs] = part.trimStart().split(/\r?\n\r?\n/)
    if (!/^Content-Type:\s*text\/html/im.test(headers)) continue
    const [, encoding = ''] = /^Content-Transfer-Encoding:\s*([\w-]+)/im.exec(headers) ?? []
    const [, charset = 'utf-8'] = /charset="?([\w-]+)/i.exec(headers) ?? []
    yield decode(paragraphs.join('\n\n'), encoding.toLowerCase(), charset)
  }
}

function decode(body: string, encoding: string, charset: string): string {
  if (encoding !== 'base64' && encoding !== 'quoted-printable') return body
  const characters =
    encoding === 'base64'
      ? atob(body.replace(/[^\w+/]/g, ''))
      : body
          .replace(/=[ \t]*\r?\n/g, '')
          .replace(/=([\da-f]{2})/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16)))
  const bytes = Uint8Array.from(characters, character => character.charCodeAt(0))
  try {
    return new TextDecoder(charset).decode(bytes)
  } catch {
    return new TextDecoder().decode(bytes)
  }
}
