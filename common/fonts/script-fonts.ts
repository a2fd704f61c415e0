import {
  localSource,
  usualBoldSerifSources,
  usualBoldSources,
  usualSerifSources,
  usualSources,
} from './stand-ins.ts'

/*
 * Fonts for other scripts are known by many names, most of them on one system alone. Each leads to the device's own font
 * of that script and kind: browsers by themselves take one without serifs for all.
 */

const naskhFonts = ['Al Nile', 'AlNile', 'Noto Naskh Arabic', 'Noto Naskh Arabic Regular']

/**
 * The names of fonts, full names of those that devices have in their place, and how large the letters of the former are
 * in terms of the latter's.
 */
const scriptFonts: readonly (readonly [
  names: RegExp,
  sources: readonly string[],
  size?: string,
])[] = [
  // Chinese, first the traditional signs
  [
    /mingliu|細明|新細|明體|標楷|dfkai|^apple lisung/i,
    ['Songti TC Regular', 'STSongti-TC-Regular', 'Noto Serif CJK TC', 'Noto Serif CJK TC Regular'],
  ],
  [
    /jhenghei|正黑|黑體|pingfang (?:tc|hk)/i,
    ['PingFang TC Regular', 'PingFangTC-Regular', 'Noto Sans CJK TC', 'Noto Sans CJK TC Regular'],
  ],
  [
    /simsun|song(?:ti)?\b|[宋仿楷]|kaiti|fzshuti/i,
    ['Songti SC Regular', 'STSongti-SC-Regular', 'Noto Serif CJK SC', 'Noto Serif CJK SC Regular'],
  ],
  [
    /yahei|雅黑|simhei|heiti|黑体|dengxian|等线|幼圆|pingfang|hiragino sans gb/i,
    ['PingFang SC Regular', 'PingFangSC-Regular', 'Noto Sans CJK SC', 'Noto Sans CJK SC Regular'],
  ],
  // Japanese
  [
    /mincho|明朝/i,
    ['Hiragino Mincho ProN W3', 'HiraMinProN-W3', 'Noto Serif CJK JP', 'Noto Serif CJK JP Regular'],
  ],
  [
    /\b(?:ms p?|ms ui |yu )gothic|meiryo|ゴシック|メイリオ|角ゴ|hiragino (?:kaku|sans)/i,
    ['Hiragino Sans W3', 'HiraginoSans-W3', 'Noto Sans CJK JP', 'Noto Sans CJK JP Regular'],
  ],
  // Korean
  [/batang|바탕|gungsuh|궁서|myungjo|명조/i, ['Noto Serif CJK KR', 'Noto Serif CJK KR Regular']],
  [
    /malgun|맑은|gulim|굴림|dotum|돋움|고딕/i,
    [
      'Apple SD Gothic Neo Regular',
      'AppleSDGothicNeo-Regular',
      'Noto Sans CJK KR',
      'Noto Sans CJK KR Regular',
    ],
  ],
  // Arabic and Persian
  [/nazanin|lotus|badr|mitra|yagut|\bzar\b/i, naskhFonts, '80%'],
  [/traditional arabic/i, naskhFonts, '71%'],
  [/naskh|simplified arabic|majalla/i, naskhFonts],
  [
    /titr\b|yekan|arabic transparent|dubai/i,
    ['Geeza Pro Regular', 'GeezaPro', 'Noto Sans Arabic', 'Noto Sans Arabic Regular'],
  ],
  // Hebrew
  [
    /^(?:david|frank ?ruehl|narkisim)/i,
    ['Noto Serif Hebrew', 'Noto Serif Hebrew Regular', 'Times New Roman', 'TimesNewRomanPSMT'],
  ],
  [
    /^(?:miriam|gisha|aharoni|levenim)/i,
    ['Arial Hebrew', 'ArialHebrew', 'Noto Sans Hebrew', 'Noto Sans Hebrew Regular'],
  ],
]

/** Whether it is a font for East Asian, Arabic or Hebrew letters. */
export const isScriptFont = (name: string): boolean =>
  scriptFonts.some(([names]) => names.test(name))

/** Fonts of these scripts often lack them, and browsers then take them from a font that is as large as it is. */
const signs = 'U+21-2F, U+3A-40, U+5B-60, U+7B-7E'

/** The name for Hebrew letters that are as wide as Arial's own. Some devices have such a font. */
export const arialHebrew = 'Arial Hebrew'
/** The same for Arabic ones, and those of Times New Roman. */
export const arialArabic = 'Arabic of Arial'
export const timesArabic = 'Arabic of Times'

interface LetterFont {
  readonly letters: string
  readonly size: string
  readonly names: readonly [normal: string, bold: string]
  /** Spaces, numbers and signs between the letters stay as they are. */
  readonly usual: readonly [normal: string, bold: string]
}

const arabic = {
  letters: 'U+600-6FF, U+750-77F, U+8A0-8FF, U+FB50-FDFF, U+FE70-FEFC',
  size: '85%',
  names: ['Noto Naskh Arabic', 'Noto Naskh Arabic Bold'],
} as const

const letterFonts: ReadonlyMap<string, LetterFont> = new Map([
  [
    arialHebrew,
    {
      letters: 'U+590-5FF, U+FB1D-FB4F',
      size: '90%',
      names: ['Noto Sans Hebrew', 'Noto Sans Hebrew Bold'],
      usual: [usualSources, usualBoldSources],
    },
  ],
  [arialArabic, { ...arabic, usual: [usualSources, usualBoldSources] }],
  [timesArabic, { ...arabic, usual: [usualSerifSources, usualBoldSerifSources] }],
])

const letterFaces = (name: string, { letters, size, names, usual }: LetterFont): FontFace[] =>
  (['bold', 'normal'] as const).flatMap(weight => {
    const at = weight === 'bold' ? 1 : 0
    const look = { weight, sizeAdjust: size, unicodeRange: letters }
    const sources = [names[at], ...(at ? [] : [`${names[at]} Regular`])]
    return [
      new FontFace(name, usual[at], { weight }),
      new FontFace(name, sources.map(localSource).join(), look),
    ]
  })

/**
 * Faces under this name, the most important one last, as browsers ask them. Undefined for a font of no such script.
 */
export function scriptFontFaces(name: string): FontFace[] | undefined {
  const own = letterFonts.get(name)
  if (own) return letterFaces(name, own)
  const found = scriptFonts.find(([names]) => names.test(name))
  if (!found) return undefined
  const [, sources, sizeAdjust] = found
  const letters = sources.map(localSource).join()
  if (!sizeAdjust) return [new FontFace(name, letters)]
  const look: FontFaceDescriptors & { sizeAdjust: string } = { sizeAdjust }
  const signsLook = { ...look, unicodeRange: signs }
  return [new FontFace(name, usualSources, signsLook), new FontFace(name, letters, look)]
}
