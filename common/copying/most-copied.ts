/** How many letters are copied at the most: the page stands still while the browser puts them on the clipboard. */
export const mostCopied = {
  /** Each million takes some 40 ms. */
  text: 20_000_000,
  /** In the addresses of pictures, a million takes a fifth of that. */
  pictures: 20_000_000,
} as const
