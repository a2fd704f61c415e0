export const zero = 48
export const nine = 57
export const letterA = 97
export const letterZ = 122
/** The bit by which a small letter differs from its capital: "A" is 65, "a" is 97. */
export const smallBit = 32
