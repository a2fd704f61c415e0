const buttonTypes = new Set(['checkbox', 'radio', 'button', 'submit', 'reset', 'file', 'range'])

/** Whether keys pressed there are part of a text, and not for the list around it. */
export function isTyping(target: EventTarget | null): boolean {
  if (target instanceof HTMLInputElement) return !buttonTypes.has(target.type)
  return (
    target instanceof HTMLElement &&
    (target.isContentEditable || target.matches('textarea, select'))
  )
}
