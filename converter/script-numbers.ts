import { cardinalText, ordinalNumber, ordinalText } from './english-numbers.ts'

/*
 * Numbers of lists in scripts and words that the engine can't write itself. The converter writes each of them out, and the
 * engine shows them as they are.
 */

type WriteNumber = (number: number) => string

/** After the last letter the first comes twice, then the second. */
function letters(alphabet: string): WriteNumber {
  const all = alphabet.split(' ')
  return number => {
    if (number === 0) return '0'
    return all[(number - 1) % all.length]!.repeat(Math.ceil(number / all.length))
  }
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
  if (number === 0) return '0'
  let rest = number
  let text = ''
  for (const [value, letter] of hebrewValues) {
    for (; rest >= value; rest -= value) text += letter
  }
  return text.replace(/יה$/, 'טו').replace(/יו$/, 'טז')
}

/** Signs that stand for a whole number each, from 1 on */
function signs(first: string, count: number): WriteNumber {
  const code = first.codePointAt(0)!
  return number =>
    number >= 1 && number <= count ? String.fromCodePoint(code + number - 1) : String(number)
}

/** Without those that begin no word or look like others */
const russian = 'а б в г д е ж з и к л м н о п р с т у ф х ц ч ш щ ы э ю я'
const greek = 'α β γ δ ε ζ η θ ι κ λ μ ν ξ ο π ρ σ τ υ φ χ ψ ω'

/** A poem that has each letter once */
const iroha =
  'イ ロ ハ ニ ホ ヘ ト チ リ ヌ ル ヲ ワ カ ヨ タ レ ソ ツ ネ ナ ラ ム ウ ヰ ノ オ ク ヤ マ ケ フ コ エ テ ア サ キ ユ メ ミ シ ヱ ヒ モ セ ス ン'

const hindiConsonants = 'क ख ग घ ङ च छ ज झ ञ ट ठ ड ढ ण त थ द ध न प फ ब भ म य र ल व श ष स ह'

/** Each digit with its place; one ten is only a ten. Larger numbers than thousands are left in digits. */
function writeKorean(number: number): string {
  if (number === 0 || number > 9999) return String(number)
  const places = [...String(number)].reverse()
  return places
    .map((digit, place) => {
      const sign = digit === '1' && place > 0 ? '' : ' 일이삼사오육칠팔구'[Number(digit)]!
      return digit === '0' ? '' : sign + ['', '십', '백', '천'][place]!
    })
    .reverse()
    .join('')
}

const koreanOnes = ['', '하나', '둘', '셋', '넷', '다섯', '여섯', '일곱', '여덟', '아홉']
const koreanTens = ['', '열', '스물', '서른', '마흔', '쉰', '예순', '일흔', '여든', '아흔']

/** Has no words for more than 99. */
const countInKorean: WriteNumber = number =>
  number > 0 && number < 100
    ? koreanTens[Math.floor(number / 10)]! + koreanOnes[number % 10]!
    : writeKorean(number)

const withZeros =
  (length: number): WriteNumber =>
  number =>
    String(number).padStart(length, '0')

/** From 11 on, the signs stand elsewhere. */
const inBlackCircle: WriteNumber = number =>
  number > 10 && number <= 20 ? signs('⓫', 10)(number - 10) : signs('❶', 10)(number)

/**
 * By their names in Word files, some of which say the opposite: "hindiVowels" are consonants and "hindiConsonants" vowels, and
 * people count by "koreanLegal", not by "koreanCounting".
 *
 * They take whole numbers from 0 on. Those that have no form in their script, as mostly 0, stay digits. Who has a number from
 * a file bounds it first: many write a letter the more often the higher it is.
 */
export const scriptNumbers: ReadonlyMap<string, WriteNumber> = new Map([
  ['ordinal', ordinalNumber],
  ['cardinalText', cardinalText],
  ['ordinalText', ordinalText],
  ['hex', number => number.toString(16).toUpperCase()],
  ['numberInDash', number => `- ${number} -`],
  ['decimalZero3', withZeros(3)],
  ['decimalZero4', withZeros(4)],
  ['decimalZero5', withZeros(5)],
  // the marks of footnotes
  ['chicago', letters('* † ‡ §')],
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
  ['decimalEnclosedCircle', signs('①', 20)],
  ['decimalEnclosedCircleChinese', signs('①', 20)],
  ['decimalBlackCircle', inBlackCircle],
  ['decimalEnclosedFullstop', signs('⒈', 20)],
  ['decimalEnclosedParen', signs('⑴', 20)],
  ['decimalFullWidth', digits('０１２３４５６７８９')],
  ['decimalFullWidth2', digits('０１２３４５６７８９')],
  ['russianLower', letters(russian)],
  ['russianUpper', letters(russian.toUpperCase())],
  ['greekLower', letters(greek)],
  ['greekUpper', letters(greek.toUpperCase())],
  [
    'aiueo',
    letters(
      'ｱ ｲ ｳ ｴ ｵ ｶ ｷ ｸ ｹ ｺ ｻ ｼ ｽ ｾ ｿ ﾀ ﾁ ﾂ ﾃ ﾄ ﾅ ﾆ ﾇ ﾈ ﾉ ﾊ ﾋ ﾌ ﾍ ﾎ ﾏ ﾐ ﾑ ﾒ ﾓ ﾔ ﾕ ﾖ ﾗ ﾘ ﾙ ﾚ ﾛ ﾜ ｦ ﾝ',
    ),
  ],
  [
    'aiueoFullWidth',
    letters(
      'ア イ ウ エ オ カ キ ク ケ コ サ シ ス セ ソ タ チ ツ テ ト ナ ニ ヌ ネ ノ ハ ヒ フ ヘ ホ マ ミ ム メ モ ヤ ユ ヨ ラ リ ル レ ロ ワ ヲ ン',
    ),
  ],
  ['iroha', letters(iroha)],
  ['irohaFullWidth', letters(iroha)],
  ['ganada', letters('가 나 다 라 마 바 사 아 자 차 카 타 파 하')],
  ['chosung', letters('ㄱ ㄴ ㄷ ㄹ ㅁ ㅂ ㅅ ㅇ ㅈ ㅊ ㅋ ㅌ ㅍ ㅎ')],
  ['koreanCounting', writeKorean],
  ['koreanLegal', countInKorean],
  ['koreanDigital', digits('영일이삼사오육칠팔구')],
  ['ideographTraditional', letters('甲 乙 丙 丁 戊 己 庚 辛 壬 癸')],
  ['ideographZodiac', letters('子 丑 寅 卯 辰 巳 午 未 申 酉 戌 亥')],
  ['ideographEnclosedCircle', signs('㊀', 10)],
])
