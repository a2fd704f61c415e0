/** For texts, and attributes in double quotes. Leaves out what no XML text may hold, but for halves of surrogate pairs. */
export function escapeXml(text: string): string {
  return (
    text
      // biome-ignore lint/suspicious/noControlCharactersInRegex: these are the ones to leave out
      .replace(/[\u0000-\u0008\u000b\u000c\u000e-\u001f\ufffe\uffff]/g, '')
      .replace(/&/g, '&amp;')
      .replace(/</g, '&lt;')
      .replace(/"/g, '&quot;')
      // Browsers show nothing of a picture with a text that holds this.
      .replace(/\]\]>/g, ']]&gt;')
  )
}
