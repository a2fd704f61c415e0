/** Browsers show a single space for them, but go through all whenever such a text is selected and laid out anew. */
const longRun = /[ \t\n\r\f]{20,}/g

/** Elements whose spaces are all seen, by themselves or by the text's style sheet. */
const keepsSpaces = 'pre, code, tt, textarea, [style*="white-space"]'

export function dropUnseenSpaces(text: Text): void {
  if (text.data.search(longRun) < 0 || text.parentElement?.closest(keepsSpaces)) return
  // Where a line ends between letters of East Asia, there isn't even one.
  text.data = text.data.replace(longRun, run => (run.includes('\n') ? '\n' : ' '))
}
