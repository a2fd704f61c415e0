/** Letters that a browser puts on the clipboard while the page stands still. */
export const mostCopied = {
  /** It takes some 40 ms for each million. */
  text: 20_000_000,
  /** Letters of pictures' addresses take a fifth of that time. */
  pictures: 20_000_000,
} as const
