/**
 * What the bytes from 0x80 on are in the character sets of older programs, of which browsers know none. Banks and
 * accounting programs still write them.
 */
const upperHalves: ReadonlyMap<string, string> = new Map([
  [
    'ibm850',
    'ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜø£Ø×ƒáíóúñÑªº¿®¬½¼¡«»░▒▓│┤ÁÂÀ©╣║╗╝¢¥┐└┴┬├─┼ãÃ╚╔╩╦╠═╬¤ðÐÊËÈıÍÎÏ┘┌█▄¦Ì▀ÓßÔÒõÕµþÞÚÛÙýÝ¯´\u00ad±‗¾¶§÷¸°¨·¹³²■\u00a0',
  ],
  [
    'ibm852',
    'ÇüéâäůćçłëŐőîŹÄĆÉĹĺôöĽľŚśÖÜŤťŁ×čáíóúĄąŽžĘę¬źČş«»░▒▓│┤ÁÂĚŞ╣║╗╝Żż┐└┴┬├─┼Ăă╚╔╩╦╠═╬¤đĐĎËďŇÍÎě┘┌█▄ŢŮ▀ÓßÔŃńňŠšŔÚŕŰýÝţ´\u00ad˝˛ˇ˘§÷¸°¨˙űŘř■\u00a0',
  ],
])

export type CharsetDecoder = Pick<TextDecoder, 'decode'>

/** For a name that `detectCharset` gives or `TextDecoder` knows. */
export function charsetDecoder(charset: string): CharsetDecoder {
  const upperHalf = upperHalves.get(charset)
  if (!upperHalf) return new TextDecoder(charset)
  // Browsers read each byte from 0x80 on as a character of its own in this one, from U+F780 on.
  const plain = new TextDecoder('x-user-defined')
  const letterOf = (found: string) => upperHalf[found.charCodeAt(0) - 0xf780]!
  return {
    decode: (bytes, options) => plain.decode(bytes, options).replace(/[\uf780-\uf7ff]/g, letterOf),
  }
}

/** Whether browsers can read it by its name. */
export function isUsualCharset(charset: string): boolean {
  return !upperHalves.has(charset)
}
