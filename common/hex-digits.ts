/** Two digits for each byte, which is a whole number from 0 to 255: "rrggbb" of red, green and blue. */
export const hexDigits = (bytes: ArrayLike<number>): string =>
  Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('')
