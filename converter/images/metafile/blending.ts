/** Raster operations: how a picture, the brush and the colours below give the new colours. */
const blackness = 0x0000_0042
const whiteness = 0x00ff_0062
const patternCopy = 0x00f0_0021
/** Inverts the colours below by that of the brush (exclusive or): the same again restores them. */
export const patternInvert = 0x005a_0049

/** What lines and areas do to the colours below them. */
export type Mixing = 'covers' | 'inverts' | 'vanishes'

const invertMode = 7
const nothingMode = 11

/** By the numbers of drawing modes. Others are rare, and cover what is below. */
export const mixingOf = (mode: number): Mixing =>
  mode === invertMode ? 'inverts' : mode === nothingMode ? 'vanishes' : 'covers'

/** What a raster operation that needs no picture fills with; "brush" for the brush at hand. */
export function fillOfOperation(operation: number): `#${string}` | 'brush' | undefined {
  if (operation === blackness) return '#000000'
  if (operation === whiteness) return '#ffffff'
  return operation === patternCopy || operation === patternInvert ? 'brush' : undefined
}

/** How a picture is mixed with what is below, by the names that CSS has for it. */
export type BlendMode = 'multiply' | 'screen' | 'difference'

/** By raster operation. */
export const blendModes: ReadonlyMap<number, BlendMode> = new Map([
  [0x0088_00c6, 'multiply'],
  [0x00ee_0086, 'screen'],
  [0x0066_0046, 'difference'],
])

/**
 * Drawings show pictures without their ground by two operations: a stencil makes a hole (and) that the picture is
 * laid in (or, exclusive or), or the other way round. Gives the colour that the picture has in the stencil.
 * Mixed one by one on an SVG picture, which has nothing below them, both would show their ground.
 */
export function cutByStencil(
  stencil: BlendMode,
  picture: BlendMode | undefined,
): 'black' | 'white' | undefined {
  if (stencil === 'multiply') {
    return picture === 'screen' || picture === 'difference' ? 'black' : undefined
  }
  return stencil === 'screen' && picture === 'multiply' ? 'white' : undefined
}
