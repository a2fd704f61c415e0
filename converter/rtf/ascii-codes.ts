export const zero = 48
export const nine = 57
export const letterA = 97
export const letterZ = 122
/** What small letters have beside capital ones */
export const smallBit = 32
