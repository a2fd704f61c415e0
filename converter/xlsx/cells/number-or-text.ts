/** A value that a file writes as text: a number, if it reads like one. */
export function numberOrText(text: string): number | string {
  const number = Number(text)
  return text.trim() === '' || Number.isNaN(number) ? text : number
}
