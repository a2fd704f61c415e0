/** More marks over one letter than any script has, and each makes the letter's drawing slower. */
const surplusMarks = /(\p{M}{30})\p{M}+/gu

export function withoutSurplusMarks(text: string): string {
  return text.replace(surplusMarks, '$1')
}
