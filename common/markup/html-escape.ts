const entities: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
}

/** For attribute values in double quotes and for text. */
export function escapeHtml<T extends string | null | undefined>(text: T): T {
  return text && (text.replace(/[&<>"]/g, char => entities[char]!) as T)
}

/** For text alone, where quotes stay as they are. */
export function escapeHtmlText<T extends string | null | undefined>(text: T): T {
  return text && (text.replace(/[&<>]/g, char => entities[char]!) as T)
}
