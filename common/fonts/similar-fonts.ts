/**
 * Makers of fonts for other scripts have hundreds of names, most of them known on one system alone. Each row has what such
 * names say, and the usual font of that script and kind, by its key in the table of fonts. The first row that fits counts:
 * rows for any other name in a script stand behind those for its kinds.
 */
const similarFonts: readonly (readonly [names: RegExp, key: string])[] = [
  [/明體|宋體|楷體|apple lisung|biaukai/, 'mingliu'],
  [/黑體|圓體/, 'heititc'],
  [/mincho|明朝/, 'msmincho'],
  [/gothic pro|[\u3040-\u30ff]/, 'msgothic'],
  [/batang|바탕|gungsuh|궁서|my(?:u|eo)ngjo|명조/, 'batang'],
  [/gulim|dotum|[\u1100-\u11ff\uac00-\ud7af]/, 'gulim'],
  [/\bsong(?:ti)?\b|kaiti|[宋仿楷书]/, 'simsun'],
  [/heiti|[\u4e00-\u9fff]/, 'simhei'],
  [/mitra/, 'bmitra'],
  [/\bzar\b/, 'bzar'],
  [/nazanin|nazli|lotus|badr|ya[gk]o?ut/, 'blotus'],
  [/titr\b/, 'btitr'],
  [/yekan/, 'byekan'],
  [/naskh|uthman/, 'simplifiedarabic'],
  [/^frank ?ruehl/, 'frankruehl'],
  [/^pt (?:simple )?bold\b/, 'btitr'],
  [/^(?:th ?sarabun|dillenia|eucrosia|freesia|jasmine ?upc|kodchiang ?upc)/, 'angsananew'],
  [/^(?:iris|lily) ?upc/, 'browallianew'],
  [/^th (?:baijam|chakra|charm|fah|k2d|kodchasal|koho|krub|mali|niramit|srisakdi)/, 'thsarabunpsk'],
  [/^(?:nikosh|solaimanlipi|siyam ?rupali|kalpurush)/, 'nikosh'],
  [/^khmer os/, 'khmeros'],
]

/**
 * The key of a font for the same script that looks and measures much like this one. Undefined where its name tells of
 * none.
 */
export function similarFont(name: string): string | undefined {
  const plain = name.normalize('NFKC').toLowerCase()
  return similarFonts.find(([names]) => names.test(plain))?.[1]
}
