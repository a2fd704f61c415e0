/** Writes a text that format codes show as it is. Quotation marks would end it, so `5" wide` becomes `"5"\"" wide"`. */
export const quotedText = (text: string): string =>
  text
    .split('"')
    .map(part => part && `"${part}"`)
    .join('\\"')
