/** More marks over one letter than any script has, and each makes the letter's drawing slower. */
const surplusMarks = /(\p{M}{30})\p{M}+/gu

/** Signs that only turn the text's direction. Those in a row lie within each other, which goes no deeper than 125 times. */
const surplusTurns = /([\u202a-\u202e\u2066-\u2069]{250})[\u202a-\u202e\u2066-\u2069]+/g

export function withoutSurplusMarks(text: string): string {
  return text.replace(surplusMarks, '$1').replace(surplusTurns, '$1')
}
