/** Random, because apps store such ids, as those of typed labels: no page opened later may give them again. */
const ofThisPage = crypto
  .getRandomValues(new Uint32Array(2))
  .reduce((text, part) => text + part.toString(36), 'u')

let last = 0

/** A text that no other call gives, on this page or another one, fit for an element id. */
export function uuid(): string {
  last += 1
  return `${ofThisPage}-${last.toString(36)}`
}

/** The id of an element of the kit. Its prefix is known to apps. */
export function freshElementId(): string {
  return `orli-${uuid()}`
}
