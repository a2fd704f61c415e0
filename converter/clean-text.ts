// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what must go
const controls = /[\u0000-\u001f\u007f-\u009f]/g

/** Text as the engine takes it. */
export function cleanText(text: string): string {
  return text.replace(controls, ' ')
}

/** Line breaks within a text of slides and drawings: vertical tabs, which XML can only write in this way. */
export const writtenBreaks = /_x000B_|[\v\n]/gi
