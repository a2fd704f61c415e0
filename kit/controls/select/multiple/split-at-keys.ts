/**
 * Splits a text at every key that a label ends with. Only keys that are a character can stand in a
 * text; others, such as "Enter", are pressed alone.
 */
export function splitAtKeys(text: string, keys: readonly string[]): string[] {
  const ends = new Set(keys.filter(key => key.length === 1))
  const parts = ['']
  for (const character of text) {
    if (ends.has(character)) parts.push('')
    else parts[parts.length - 1] += character
  }
  return parts
}
