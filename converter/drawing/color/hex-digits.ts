/** "rrggbb" of red, green and blue, or the two digits of a single one, each a whole number from 0 to 255 */
export const hexDigits = (channels: readonly number[]): string =>
  channels.map(channel => channel.toString(16).padStart(2, '0')).join('')
