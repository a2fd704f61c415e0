/** Random, because apps store things by such ids, as typed labels: no later page may give them again. */
const ofThisPage = crypto
  .getRandomValues(new Uint32Array(2))
  .reduce((text, part) => text + part.toString(36), 'u')

let last = 0

/** A text that no other call gives, on this page or another one, fit for an element id. */
export function uuid(): string {
  last += 1
  return `${ofThisPage}-${last.toString(36)}`
}
