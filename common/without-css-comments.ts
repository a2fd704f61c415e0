/** A comment that nothing ends goes on to the end of the text, as in browsers. */
export function withoutCssComments(css: string): string {
  return css.includes('/*') ? css.replace(/\/\*[\s\S]*?(?:\*\/|$)/g, ' ') : css
}
