/** A text that nothing else is named by. */
export function createId(): string {
  // Unlike `randomUUID` this also works on pages without a secure address.
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  return Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('')
}
