/** Programs of all kinds write watermarks as letters in a shape that has the word in its name or id. */
export const isWatermarkName = (name = ''): boolean => /watermark/i.test(name)
