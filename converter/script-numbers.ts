/*
 * The numbers of lists in scripts that the engine doesn't count in. Whoever writes a list gives it each of
 * them as a sign.
 */

type WriteNumber = (number: number) => string

/** After the last letter the first comes twice, then the second. */
function letters(alphabet: string): WriteNumber {
  const all = alphabet.split(' ')
  return number => (all[(number - 1) % all.length] ?? '').repeat(Math.ceil(number / all.length))
}

function digits(zeroToNine: string): WriteNumber {
  const all = [...zeroToNine]
  return number => Array.from(String(number), digit => all[Number(digit)]).join('')
}

const hebrewValues: readonly (readonly [value: number, letter: string])[] = [
  ...[...'תשרק'].map((letter, index) => [400 - index * 100, letter] as const),
  ...[...'צפעסנמלכי'].map((letter, index) => [90 - index * 10, letter] as const),
  ...[...'טחזוהדגבא'].map((letter, index) => [9 - index, letter] as const),
]

/** The values of the letters add up. 15 and 16 would read as a name of God, and are 9 and 6, 9 and 7. */
function writeHebrew(number: number): string {
  let rest = number
  let text = ''
  for (const [value, letter] of hebrewValues) {
    for (; rest >= value; rest -= value) text += letter
  }
  return text.replace(/יה$/, 'טו').replace(/יו$/, 'טז')
}

const circled: WriteNumber = number =>
  number >= 1 && number <= 20 ? String.fromCodePoint(0x2460 + number - 1) : String(number)

const hindiConsonants = 'क ख ग घ ङ च छ ज झ ञ ट ठ ड ढ ण त थ द ध न प फ ब भ म य र ल व श ष स ह'

/** By their names in Word files, of which two are exchanged. */
export const scriptNumbers: ReadonlyMap<string, WriteNumber> = new Map([
  ['arabicAlpha', letters('أ ب ت ث ج ح خ د ذ ر ز س ش ص ض ط ظ ع غ ف ق ك ل م ن ه و ي')],
  ['arabicAbjad', letters('أ ب ج د ه و ز ح ط ي ك ل م ن س ع ف ص ق ر ش ت ث خ ذ ض ظ غ')],
  ['hebrew1', writeHebrew],
  ['hebrew2', letters('א ב ג ד ה ו ז ח ט י כ ל מ נ ס ע פ צ ק ר ש ת')],
  [
    'thaiLetters',
    letters('ก ข ค ง จ ฉ ช ซ ฌ ญ ฎ ฏ ฐ ฑ ฒ ณ ด ต ถ ท ธ น บ ป ผ ฝ พ ฟ ภ ม ย ร ล ว ศ ษ ส ห ฬ อ ฮ'),
  ],
  ['thaiNumbers', digits('๐๑๒๓๔๕๖๗๘๙')],
  ['hindiVowels', letters(hindiConsonants)],
  ['hindiConsonants', letters('अ आ इ ई उ ऊ ऋ ए ऐ ओ औ')],
  ['hindiNumbers', digits('०१२३४५६७८९')],
  ['decimalEnclosedCircle', circled],
])
