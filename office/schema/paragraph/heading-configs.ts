export interface HeadingConfig {
  /** of the style paragraph */
  readonly id: string | null
  /** −1 for text that is no heading */
  readonly level: number
  /** the key of the style in what documents up to version 7 bring along (`InheritCustomStyleStep`) */
  readonly tag: string
}

/** The styles of a document, in the order of its style paragraphs. */
export const headingConfigs: readonly HeadingConfig[] = [
  { id: null, level: -1, tag: 'p' },
  { id: '_heading0', level: 0, tag: 'h0' },
  { id: '_heading1', level: 1, tag: 'h1' },
  { id: '_heading2', level: 2, tag: 'h2' },
  { id: '_heading3', level: 3, tag: 'h3' },
  { id: '_heading4', level: 4, tag: 'h4' },
  { id: '_heading5', level: 5, tag: 'h5' },
]

/** how many levels there are: the first one is 0 */
export const headingMaxLevel = 6
