/** Signs that the programs offer for lists and that only a font of theirs has. */
const privateSigns: ReadonlyMap<string, string> = new Map([
  ['\ue00a', '■'],
  ['\ue00c', '◆'],
])

/** The sign of a list, as every device has it. */
export const signOf = (sign: string | undefined): string | undefined =>
  privateSigns.get(sign ?? '') ?? sign
