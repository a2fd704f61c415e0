/** How many letters are copied at the most: the page stands still while the browser puts them on the clipboard. */
export const mostCopied = {
  /** Each million takes some 40 ms. */
  text: 20_000_000,
  /** Of the addresses of pictures, which are counted apart from the text. A million of these letters takes some 8 ms. */
  pictures: 20_000_000,
} as const
