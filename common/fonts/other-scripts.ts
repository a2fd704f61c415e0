import { arabicSample } from './arabic-sample.ts'
import type { OtherScript } from './font-figures.ts'

/*
 * Letters of other scripts than Latin are as large as their makers liked, in some fonts half as large again as in others.
 * So the device's own letters of such a script are scaled to be as wide as in the font that is missing.
 */

/** Full names of fonts, the best first */
interface Sources {
  readonly normal: readonly string[]
  readonly bold: readonly string[]
}

interface Script {
  /** its code points, with the stops and signs that stand among them: few fonts for Latin letters have a rupee sign */
  readonly range: string
  /** those of them that are scaled; others are as wide in all fonts */
  readonly scaled?: string
  /** of what is scaled */
  readonly sample: string
  /** of the average letter in `sample` in Noto's font, in 1/1000 of the font's size */
  readonly width: number
  /** likewise, of the average letter of the alphabet, which is the width that the table of fonts has */
  readonly letter: number
  readonly sans: Sources
  /** where letters with serifs look different */
  readonly serif?: Sources
}

const noto = (
  name: string,
  others: readonly (readonly [normal: string, bold?: string])[] = [],
): Sources => ({
  normal: [`Noto ${name}`, `Noto ${name} Regular`, ...others.map(([normal]) => normal)],
  bold: [`Noto ${name} Bold`, ...others.flatMap(([, bold]) => bold ?? [])],
})

/** Full names of the first fonts, before those of Noto */
const after = (normal: readonly string[], bold: readonly string[], last: Sources): Sources => ({
  normal: [...normal, ...last.normal],
  bold: [...bold, ...last.bold],
})

const pingFang = (region: string) =>
  after(
    [`PingFang ${region} Regular`, `PingFang${region}-Regular`],
    [`PingFang ${region} Semibold`, `PingFang${region}-Semibold`],
    noto(`Sans CJK ${region}`, [['Droid Sans Fallback']]),
  )
const songti = (region: string) =>
  after(
    [`Songti ${region} Regular`, `STSongti-${region}-Regular`],
    [`Songti ${region} Bold`, `STSongti-${region}-Bold`],
    noto(`Serif CJK ${region}`),
  )

export const eastAsianRange =
  'U+203B, U+2103, U+2116, U+2121, U+2160-217F, U+2190-21FF, U+2460-27BF, U+1100-11FF, U+2E80-A4CF, U+A960-A97F, U+AC00-D7FF, U+F900-FAFF, U+FE10-FE1F, U+FE30-FE4F, U+FF00-FFEF, U+1F200-1F2FF, U+20000-3FFFF'

const chinese = { range: eastAsianRange, sample: '国', width: 1000, letter: 1000 }
const kana =
  'あいうえおかきくけこさしすせそたちつてとなにぬねのはひふへほまみむめもやゆよらりるれろわをんアイウエオカキクケコサシスセソタチツテトナニヌネノハヒフヘホマミムメモヤユヨラリルレロワヲン'

const nirmala = ['Nirmala UI', 'Nirmala UI Bold'] as const
const leelawadee = ['Leelawadee UI', 'Leelawadee UI Bold'] as const
const kohinoor = (name: string) => [`Kohinoor${name}-Regular`, `Kohinoor${name}-Semibold`] as const
const sangam = (name: string) => [`${name}SangamMN`, `${name}SangamMN-Bold`] as const

/** What letters of other scripts than Latin are drawn in, and measured by. */
export const scripts: Readonly<Record<OtherScript, Script>> = {
  zh: { ...chinese, sans: pingFang('SC'), serif: songti('SC') },
  tw: { ...chinese, sans: pingFang('TC'), serif: songti('TC') },
  ja: {
    range: eastAsianRange,
    scaled: 'U+3041-30FF',
    sample: kana,
    width: 1000,
    letter: 1000,
    sans: after(
      ['Hiragino Sans W3', 'HiraginoSans-W3'],
      ['Hiragino Sans W6', 'HiraginoSans-W6'],
      noto('Sans CJK JP', [['Droid Sans Fallback']]),
    ),
    serif: after(
      ['Hiragino Mincho ProN W3', 'HiraMinProN-W3'],
      ['Hiragino Mincho ProN W6', 'HiraMinProN-W6'],
      noto('Serif CJK JP'),
    ),
  },
  ko: {
    range: eastAsianRange,
    scaled: 'U+1100-11FF, U+3131-318E, U+A960-A97F, U+AC00-D7FF',
    sample: '우리나라사람들은일을잘합니다',
    width: 920,
    letter: 920,
    sans: after(
      ['Apple SD Gothic Neo Regular', 'AppleSDGothicNeo-Regular'],
      ['Apple SD Gothic Neo Bold', 'AppleSDGothicNeo-Bold'],
      noto('Sans CJK KR', [['Droid Sans Fallback']]),
    ),
    serif: noto('Serif CJK KR'),
  },
  ar: {
    range: 'U+600-6FF, U+750-77F, U+8A0-8FF, U+FB50-FDFF, U+FE70-FEFC',
    sample: arabicSample.text,
    width: arabicSample.width,
    letter: arabicSample.letter,
    sans: after(
      ['Geeza Pro Regular', 'GeezaPro'],
      ['Geeza Pro Bold', 'GeezaPro-Bold'],
      noto('Sans Arabic', [['Noto Naskh Arabic', 'Noto Naskh Arabic Bold']]),
    ),
    serif: after(['Al Nile', 'AlNile'], ['Al Nile Bold', 'AlNile-Bold'], noto('Naskh Arabic')),
  },
  he: {
    range: 'U+590-5FF, U+FB1D-FB4F',
    sample: 'אבגדהוזחטיכלמנסעפצקרשת',
    width: 544,
    letter: 545,
    sans: noto('Sans Hebrew', [['ArialHebrew', 'ArialHebrew-Bold']]),
    serif: noto('Serif Hebrew', [['TimesNewRomanPSMT', 'TimesNewRomanPS-BoldMT']]),
  },
  th: {
    range: 'U+E00-E7F',
    sample: 'ประชาชนของเราทำงานได้ดีมาก',
    width: 466,
    letter: 622,
    sans: noto('Sans Thai', [['Thonburi', 'Thonburi-Bold'], leelawadee]),
  },
  lo: {
    range: 'U+E80-EFF',
    sample: 'ປະຊາຊົນຂອງພວກເຮົາເຮັດວຽກດີ',
    width: 456,
    letter: 680,
    sans: noto('Sans Lao', [sangam('Lao'), leelawadee]),
  },
  km: {
    range: 'U+1780-17FF, U+19E0-19FF',
    sample: 'ប្រជាជនរបស់យើងធ្វើការល្អ១២៣',
    width: 450,
    letter: 716,
    sans: noto('Sans Khmer', [sangam('Khmer'), leelawadee]),
  },
  hi: {
    range: 'U+20B9, U+900-97F, U+A8E0-A8FF',
    sample: 'हमारेदेशकेलोगअच्छाकामकरतेहैं१२३',
    width: 417,
    letter: 627,
    sans: noto('Sans Devanagari', [kohinoor('Devanagari'), nirmala]),
  },
  bn: {
    range: 'U+20B9, U+964-965, U+980-9FF',
    sample: 'আমাদেরদেশেরমানুষভালোকাজকরে১২৩',
    width: 556,
    letter: 677,
    sans: noto('Sans Bengali', [kohinoor('Bangla'), nirmala]),
  },
  gu: {
    range: 'U+20B9, U+964-965, U+A80-AFF',
    sample: 'આપણાદેશનાલોકોસારુંકામકરેછે',
    width: 430,
    letter: 620,
    sans: noto('Sans Gujarati', [kohinoor('Gujarati'), nirmala]),
  },
  pa: {
    range: 'U+20B9, U+964-965, U+A00-A7F',
    sample: 'ਸਾਡੇਦੇਸ਼ਦੇਲੋਕਚੰਗਾਕੰਮਕਰਦੇਹਨ',
    width: 402,
    letter: 618,
    sans: noto('Sans Gurmukhi', [sangam('Gurmukhi'), nirmala]),
  },
  ta: {
    range: 'U+20B9, U+964-965, U+B80-BFF',
    sample: 'நமதுநாட்டுமக்கள்நன்றாகவேலைசெய்கிறார்கள்',
    width: 649,
    letter: 1023,
    sans: noto('Sans Tamil', [sangam('Tamil'), nirmala]),
  },
  te: {
    range: 'U+20B9, U+964-965, U+C00-C7F',
    sample: 'మనదేశప్రజలుబాగాపనిచేస్తారు',
    width: 447,
    letter: 777,
    sans: noto('Sans Telugu', [kohinoor('Telugu'), nirmala]),
  },
  kn: {
    range: 'U+20B9, U+964-965, U+C80-CFF',
    sample: 'ನಮ್ಮದೇಶದಜನರುಚೆನ್ನಾಗಿಕೆಲಸಮಾಡುತ್ತಾರೆ',
    width: 484,
    letter: 815,
    sans: noto('Sans Kannada', [sangam('Kannada'), nirmala]),
  },
  ml: {
    range: 'U+20B9, U+964-965, U+D00-D7F',
    sample: 'നമ്മുടെനാട്ടിലെആളുകൾനന്നായിജോലിചെയ്യുന്നു',
    width: 584,
    letter: 1004,
    sans: noto('Sans Malayalam', [sangam('Malayalam'), nirmala]),
  },
  or: {
    range: 'U+20B9, U+964-965, U+B00-B7F',
    sample: 'ଆମଦେଶରଲୋକମାନେଭଲକାମକରନ୍ତି',
    width: 602,
    letter: 742,
    sans: noto('Sans Oriya', [sangam('Oriya'), nirmala]),
  },
  si: {
    range: 'U+964-965, U+D80-DFF',
    sample: 'අපේරටේමිනිස්සුහොඳටවැඩකරති',
    width: 630,
    letter: 893,
    sans: noto('Sans Sinhala', [sangam('Sinhala'), nirmala]),
  },
}
