/** Characters. A shorter text is rendered about as fast as its top. */
const longText = 200_000
/** Characters, more than a screen takes */
const topLength = 32_000

/** Addresses that links name. Many texts have them all at their end. */
const definition = /^ {0,3}\[(?!\^)[^\]\n]{1,200}\]: *\S.*$/gm
/** A screen has some ten links. */
const mostDefinitions = 1000

/** The beginning of a long text, with what its links need of the rest. */
export function topOf(text: string): string | undefined {
  if (text.length < longText) return undefined
  // Without a paragraph's end anywhere: who shows the top leaves out its last piece.
  const end = text.lastIndexOf('\n\n', topLength) + 1 || topLength
  const definitions = text.slice(end).match(definition)?.slice(0, mostDefinitions) ?? []
  return [text.slice(0, end), ...definitions].join('\n\n')
}
