/** The zeros of Arabic, Persian, Indic and other scripts, and the wide one of East Asia. One to nine follow each. */
const zeros = [...'٠۰०০੦૦୦௦౦೦൦๐໐၀០０']
const digits = zeros.flatMap(zero =>
  Array.from('0123456789', (digit, value) => {
    return [String.fromCharCode(zero.charCodeAt(0) + value), digit] as const
  }),
)
const latin = new Map([
  ...digits,
  ...['٬,', '٫.', '٪%', '，,', '．.', '％%', '：:', '／/', '－-'].map(
    ([other, sign]) => [other!, sign!] as const,
  ),
])

/** With the digits that most scripts use, and their signs. */
export function toLatinDigits(text: string): string {
  return text.replace(/[\u0660-\uff1a]/g, letter => latin.get(letter) ?? letter)
}
