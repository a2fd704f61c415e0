import { normalizeLineBreaks } from '#common/text/line-breaks.ts'

/** Characters that XML can't hold are written "_x000D_"; "_x005F_" stands for the "_" of such a text. */
export function unescapeCharacters(text: string): string {
  if (!text.includes('_x')) return text
  const written = text.replace(/_x([\dA-Fa-f]{4})_/g, (_, code: string) =>
    String.fromCharCode(Number.parseInt(code, 16)),
  )
  return normalizeLineBreaks(written)
}

/** Keeps a text as it is that only looks like an escaped one. */
export function escapeCharacters(text: string): string {
  return text.includes('_x') ? text.replace(/_(?=x[\dA-Fa-f]{4}_)/g, '_x005F_') : text
}
