/** Types of input elements that take no text */
const typesWithoutText = new Set(
  'checkbox radio button submit reset image file range color'.split(' '),
)

/**
 * Whether a key pressed there is for the element itself, which takes a text or a choice (`select`), and
 * not for the list around it.
 */
export function isTyping(target: EventTarget | null): boolean {
  if (target instanceof HTMLInputElement) return !typesWithoutText.has(target.type)
  return (
    target instanceof HTMLElement &&
    (target.isContentEditable || target.matches('textarea, select'))
  )
}
