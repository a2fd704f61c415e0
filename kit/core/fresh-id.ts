let last = 0

/** A text that no other call on this page gives, fit for an element id. */
export function uuid(): string {
  last += 1
  return `u${last.toString(36)}`
}
