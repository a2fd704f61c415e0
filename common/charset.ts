/**
 * Finds the character set of a text file that doesn't name one. Gives a name that `TextDecoder`
 * knows.
 */
export function detectCharset(bytes: Uint8Array): string {
  const named = markedCharset(bytes) ?? utf16WithoutMark(bytes)
  if (named) return named
  const firstForeign = bytes.findIndex(byte => byte >= 0x80)
  if (firstForeign < 0) return 'utf-8'
  const sample = bytes.subarray(firstForeign, firstForeign + sampleSize)
  return readsAsUtf8(sample) ? 'utf-8' : likeliestLegacy(sample)
}

/** Bytes that aren't of the character set become replacement characters. */
export function decodeText(charset: string, bytes: Uint8Array): string {
  return new TextDecoder(charset).decode(bytes)
}

interface LegacyCharset {
  readonly name: string
  /** The characters, other than ASCII, that texts in this character set are mostly made of. */
  readonly usual: RegExp
  /** Their share among all that isn't ASCII, in ordinary texts. */
  readonly share: number
}

/** In order of preference where two fit alike. */
const legacyCharsets: readonly LegacyCharset[] = [
  {
    name: 'windows-1252',
    usual: /[éèêàâçùûôîïëœäöüßñáíóúãõåæø’‘“”«»–—…•°€¿¡©·\u00a0]/gi,
    share: 1,
  },
  {
    name: 'windows-1250',
    usual: /[ěščřžýáíéůúťďňłąęśćżźńóőűöüäôĺľşţăâîđ„“”’–—…\u00a0]/gi,
    share: 1,
  },
  { name: 'windows-1254', usual: /[ışğüöçİŞĞÜÖÇâî’“”–—…\u00a0]/g, share: 1 },
  { name: 'windows-1251', usual: /[а-яёіїєґў]/g, share: 0.85 },
  { name: 'koi8-r', usual: /[а-яё]/g, share: 0.9 },
  { name: 'shift_jis', usual: /[\u3041-\u3093\u30a1-\u30fc]/g, share: 0.4 },
  { name: 'euc-jp', usual: /[\u3041-\u3093\u30a1-\u30fc]/g, share: 0.4 },
  { name: 'euc-kr', usual: /[\uac00-\ud7a3]/g, share: 0.95 },
  {
    name: 'gb18030',
    usual:
      /[，。、的一是不了在人有我他这中大来上国个到说们为子和你地出道也时年得就那要下以生会自着去之过家学对可她里后小么心多天而能好都然没日于起还发成事只作当想看文无开手十用主行方又如前所本见经头面公同三已老从动两长]/g,
    share: 0.35,
  },
  {
    name: 'big5',
    usual:
      /[，。、的一是不了在人有我他這中大來上國個到說們為子和你地出道也時年得就那要下以生會自著去之過家學對可她裡後小麼心多天而能好都然沒日於起還發成事只作當想看文無開手十用主行方又如前所本見經頭面公同三已老從動兩長]/g,
    share: 0.35,
  },
  { name: 'windows-874', usual: /[านรอกเง่ยลวมทสต้ดิัีคปหแ]/g, share: 0.8 },
]

const sampleSize = 65_536

function markedCharset([first, second, third]: Uint8Array): string | null {
  if (first === 0xef && second === 0xbb && third === 0xbf) return 'utf-8'
  if (first === 0xff && second === 0xfe) return 'utf-16le'
  if (first === 0xfe && second === 0xff) return 'utf-16be'
  return null
}

/** Half the bytes of a western text are zero in UTF-16, and none in any other character set. */
function utf16WithoutMark(bytes: Uint8Array): string | null {
  const sample = bytes.subarray(0, 1024)
  const zeros = [0, 0]
  sample.forEach((byte, index) => {
    if (byte === 0) zeros[index % 2]! += 1
  })
  const [even, odd] = zeros as [number, number]
  if (Math.max(even, odd) < sample.length / 4) return null
  return odd > even ? 'utf-16le' : 'utf-16be'
}

/** A few broken bytes don't make a UTF-8 text something else. */
function readsAsUtf8(sample: Uint8Array): boolean {
  const foreign = foreignCharacters(new TextDecoder('utf-8').decode(sample, { stream: true }))
  const broken = foreign.match(/\ufffd/g)?.length ?? 0
  return broken <= foreign.length / 20
}

function likeliestLegacy(sample: Uint8Array): string {
  let best = { name: 'windows-1252', fit: 0 }
  for (const charset of legacyCharsets) {
    const fit = fitOf(charset, sample)
    if (fit > best.fit) best = { name: charset.name, fit }
  }
  return best.name
}

/** 1 for what reads like an ordinary text in the character set, less the stranger it reads. */
function fitOf({ name, usual, share }: LegacyCharset, sample: Uint8Array): number {
  let text: string
  try {
    // As a stream, because the sample may end inside a character.
    text = new TextDecoder(name, { fatal: true }).decode(sample, { stream: true })
  } catch {
    return 0
  }
  const foreign = foreignCharacters(text)
  const usualCount = foreign.match(usual)?.length ?? 0
  return Math.min(1, usualCount / foreign.length / share)
}

function foreignCharacters(text: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are exactly the ASCII characters
  return text.replace(/[\x00-\x7f]+/g, '')
}
