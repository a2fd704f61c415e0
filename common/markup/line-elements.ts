/** HTML elements that begin and end on lines of their own, beside those of tables. */
export const lineElements: readonly string[] = (
  'address article aside blockquote caption center dd details dialog dir div dl dt fieldset figcaption figure footer ' +
  'form h1 h2 h3 h4 h5 h6 header hgroup hr legend li main menu nav ol option p pre search section summary ul'
).split(' ')
