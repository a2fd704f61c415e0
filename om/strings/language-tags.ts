/**
 * The viewer's language codes, with the tags that browsers know. These decide which voice reads the page aloud, and
 * which shapes shared East Asian characters have.
 */
export const languageTags: ReadonlyMap<string, string> = new Map([
  ['chs', 'zh-Hans'],
  ['cht', 'zh-Hant'],
  ['csy', 'cs'],
  ['dan', 'da'],
  ['enu', 'en'],
  ['fre', 'fr'],
  ['ger', 'de'],
  ['hun', 'hu'],
  ['ita', 'it'],
  ['jpn', 'ja'],
  ['krn', 'ko'],
  ['nld', 'nl'],
  ['nor', 'nb'],
  ['plk', 'pl'],
  ['ptb', 'pt-BR'],
  ['ptg', 'pt-PT'],
  ['rus', 'ru'],
  ['spn', 'es'],
  ['sve', 'sv'],
  ['tha', 'th'],
  ['trk', 'tr'],
])
