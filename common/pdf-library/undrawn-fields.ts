/** As the library reads it from a file. */
interface Dictionary {
  get(name: string): unknown
}

/** Bytes. A shorter drawing has no text: programs leave such a one in the fields that they fill. */
const shortestText = 20

/** Whether a file has what a field says, but no drawing of it. */
export function isUndrawn(field: Dictionary): boolean {
  // The drawings of a field; "N" is the one that shows while nobody uses it.
  const drawings = field.get('AP')
  const drawing = isDictionary(drawings) && drawings.get('N')
  if (!drawing) return true
  const about = typeof drawing === 'object' && 'dict' in drawing && drawing.dict
  return isDictionary(about) && Number(about.get('Length')) < shortestText
}

function isDictionary(value: unknown): value is Dictionary {
  return typeof value === 'object' && value !== null && 'get' in value
}
