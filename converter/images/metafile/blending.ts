const blackness = 0x0000_0042
const whiteness = 0x00ff_0062
const patternCopy = 0x00f0_0021
const patternInvert = 0x005a_0049

/** What a raster operation that needs no picture fills with; "brush" for the brush at hand. */
export function fillOfOperation(operation: number): 'brush' | string | undefined {
  if (operation === blackness) return '#000000'
  if (operation === whiteness) return '#ffffff'
  return operation === patternCopy || operation === patternInvert ? 'brush' : undefined
}

/**
 * How CSS mixes a picture with what is below, by raster operation. Drawings cut pictures out by a
 * mask (and) and then lay the picture in the hole (or, exclusive or).
 */
export const blendModes: ReadonlyMap<number, string> = new Map([
  [0x0088_00c6, 'multiply'],
  [0x00ee_0086, 'screen'],
  [0x0066_0046, 'difference'],
])
