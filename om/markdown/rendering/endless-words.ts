/**
 * Of scripts with spaces between words. Browsers shape all that is left of such a word again for each line of it.
 * Latin letters don't change with those around them.
 */
const endlessWord = /[\u0300-\u0dff\u10a0-\u167f\u1800-\u1fff\u200c\u200d]{2000,}/

/** Letters that are shaped together, up to where a line may end. Marks stay with their letter. */
const part = /.{200,}?(?<!\u200d)(?=[^\p{M}\u200d])/suy

export function breakEndlessWords(text: Text): void {
  if (!endlessWord.test(text.data)) return
  for (let rest = text; ; ) {
    part.lastIndex = 0
    if (!part.test(rest.data)) return
    rest = rest.splitText(part.lastIndex)
    rest.before(document.createElement('wbr'))
  }
}
