/* The letters beyond ASCII that languages write, the most usual first. Case makes no difference. */

/** French, German, Spanish, Portuguese, Italian, Swedish, Danish and Norwegian, Dutch */
const western = ['éèàêçùâîôûëïœ', 'üäöß', 'óáíéñúü', 'ãçáéóíêõâúôà', 'èàòùìé', 'äåö', 'øåæ', 'ëéïö']
const icelandic = 'áðíéúýþæö'
const polish = 'łęóążśćźń'
const czech = 'íáěéřýžčšůúňťďó'
const slovak = 'áíéčýžšťľúôňďäóĺŕ'
const hungarian = 'áéöőüóűíú'
const romanian = 'ăţşâî'
const southSlavic = 'čšžćđ'
const eastern = [polish, czech, slovak, hungarian, romanian, southSlavic]
const russian = 'оеаинтсрвлкмдпуяыьгзбчйхжшюцщэфъё'

/**
 * By the character sets of one byte a letter in which programs store them. The language that most people write in a set
 * comes first: later ones count as less likely.
 */
export const lettersOfLanguages: Readonly<Record<string, readonly string[]>> = {
  'windows-1252': [...western, icelandic],
  'iso-8859-15': western,
  'windows-1250': eastern,
  'iso-8859-2': eastern,
  ibm852: eastern,
  'windows-1254': ['ışğüöçi'],
  // Lithuanian, Latvian and Estonian
  'windows-1257': ['ėžšįųčūąę', 'āīēšūžļņķģč', 'äõüöš'],
  macintosh: western,
  ibm850: western,
  // beside Russian: Bulgarian and Ukrainian
  'windows-1251': [russian, 'аиеотнрсвлдпкмзъяубгчжщшцйхюфь', 'оанивтіерслкмдупязьбгчйхжшюїєщцфґ'],
  'koi8-r': [russian],
  ibm866: [russian],
  'iso-8859-5': [russian],
  'x-mac-cyrillic': [russian],
  'windows-1253': ['αοιετσνηυρπκμλςωγόίδάχέήθώύφβξζψϊ'],
  'windows-1255': ['יוהלאתמרבשנדקחעפםכטגצזסןךץף'],
  // Arabic and Persian
  'windows-1256': ['اليمنوترهبسدفعكقةحجأشصطخئذزضإىغءثظآؤ', 'اینردهمتوسبشلکزفگعخقجچپحصطآضذظغثژ'],
  'windows-874': ['านรอกเง่ยลวมทส้ตดิัีคปหแะ์ขไบใชืำุโพูจ็ถธึศซญฐณภผฉ'],
}

const oneOf = (patterns: readonly RegExp[]): RegExp =>
  new RegExp(patterns.map(({ source }) => source).join('|'))

/** Letters that hardly any language has beside each other: those of another script make them by chance. In small letters. */
export const oddSpellings = oneOf([
  // Some letters have a form of their own at the end of a Hebrew or Greek word, and nowhere else.
  /[םןץףךς][א-תα-ώ]/,
  /[א-ת][כמנצ]$/,
  // Russian signs for the sound of a consonant stand behind one, "ы" only behind some.
  /^[ъьы]|ъ$|[аеиоуыэюя][ъьы]|[йхжчшщ]ы/,
  // "й" stands behind a vowel, but in "серйозний" and the like, and "я" before few others.
  /[б-джзк-нп-тф-щ]й(?!о)|я[ао]/,
  // In French and Italian no vowel follows "è". In Portuguese few letters follow "ã", and some only in words like "cãibra" and
  // "manhãzinha": Romanian ones, which have "ă" in its place, are full of these.
  /è[aeiou]|ã(?!i[bm]|mente|zinh|zeir)[a-df-np-rt-z]/,
  // No-break spaces stand between words, and hardly any of these has no vowel. In character sets of DOS, such a space is "á".
  /(?:^|\xa0)[b-df-hj-np-tv-xz]+\xa0[a-z]|[a-z]\xa0[b-df-hj-np-tv-xz]+(?:\xa0|$)/,
  // Greek words end in few letters. Shorter ones may be abbreviations.
  /[α-ώ]{4}[β-δζθκ-μπτφχ]$/,
])

/** The same in words as they are written: capitals have no accents, and abbreviations no vowels. */
export const oddWords = oneOf([
  // Greek words end in few letters, and have an accent from two syllables on.
  /[α-ώ][β-δζθκ-μπστφχ]$/,
  /^(?=.*[αεηιουω].*[αεηιουω])[α-ω]{4,}$/,
  // Cyrillic words have a vowel, but for units of money and numbers.
  /^(?!(?:грн|млн|млрд)$)[б-джзй-нп-тф-щ]{3,}$/,
])

/** Often the only foreign word of a price list. Other character sets make "z³" and "Kè" of them, which mean nothing. */
export const currencyWords = /^(?:zł|Kč)$/

/** The signs of East Asia that make up a third of all texts, and those that names and tables are full of. */
export const usualSigns: Readonly<Record<string, string>> = {
  gb18030:
    '的一是不了在人有我他这中大来上国个到说们为子和你地出道也时年得就那要下以生会自着去之过家学对可她里后小么心多天而能好都然没日于起还发成事只作当想看文无开手十用主行方又如前所本见经头面公同三已老从动两长名市单价金额数号订京州王李张刘陈海江北南东西华伟',
  big5: '的一是不了在人有我他這中大來上國個到說們為子和你地出道也時年得就那要下以生會自著去之過家學對可她裡後小麼心多天而能好都然沒日於起還發成事只作當想看文無開手十用主行方又如前所本見經頭面公同三已老從動兩長名市單價金額數號訂北台王李張劉陳海江南東西林黃',
  'euc-kr':
    '이다는을의에가하고로지사한기도서인대어리아를시자그은해있나정만일들상수부것보장주구라전스국김성울동원요니습녕안름',
  shift_jis:
    '日一国人年大十二本中長出三時行見月分後前生五間上東四今金九入学高円子外八六下来気小七山話女北午百書先名川千水半男西電校語土木聞食車何南万毎白天母火右読友左休父雨田京都府県市藤佐鈴井村野氏住所品番号',
}
