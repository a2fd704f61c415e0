/** Undefined for a text that isn't JSON, as of the clipboard, to which any page can write. */
export function parseJson(text: string | null | undefined): unknown {
  if (!text) return undefined
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
