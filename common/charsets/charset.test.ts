/*
 * Feeds raw bytes, written as hex, to `detectCharset` and the decoding functions. The first table
 * wants both the exact name and the text, the second wants windows-1252 for short western texts,
 * and the third asks only for the right text. The remaining tests cover what decoding does beyond
 * a plain `TextDecoder`: currency signs in Japanese text and markup, and damaged or mixed lines in
 * UTF-8.
 */
import { describe, expect, it } from 'vitest'
import { decodeMarkup, decodeText, detectCharset } from './charset.ts'

/**
 * Two hex digits make a byte: "4772" gives 0x47 and 0x72. An odd last digit is dropped silently,
 * and an empty string throws, as `match` then gives null.
 */
const bytes = (hex: string) => Uint8Array.from(hex.match(/../g)!, pair => Number.parseInt(pair, 16))

describe('a text file without a named character set', () => {
  // The rows take different ways through the detection. "Plain words" in UTF-16 has 11 zeros in 22
  // bytes, more than a quarter, and their odd or even places tell the byte order. The iso-2022-jp
  // row has no byte from 0x80 on and is known by its escape.
  it.each([
    ['utf-8', 'Grüße', '4772c3bcc39f65'],
    ['utf-16le', 'Plain words', '50006c00610069006e00200077006f00720064007300'],
    ['utf-16be', 'Plain words', '0050006c00610069006e00200077006f007200640073'],
    [
      'windows-1252',
      'Le café est fermé à Noël.',
      '4c6520636166e920657374206665726de920e0204e6feb6c2e',
    ],
    [
      'windows-1250',
      'Příliš žluťoučký kůň pěl',
      '50f8ed6c699a209e6c759d6f75e86bfd206bf9f22070ec6c',
    ],
    [
      'windows-1254',
      'Bu dosya açılamadı, lütfen değiştirin',
      '427520646f7379612061e7fd6c616d6164fd2c206cfc7466656e206465f069fe746972696e',
    ],
    ['windows-1251', 'Привет, это список дел', 'cff0e8e2e5f22c20fdf2ee20f1efe8f1eeea20e4e5eb'],
    ['koi8-r', 'Привет, это список дел', 'f0d2c9d7c5d42c20dcd4cf20d3d0c9d3cfcb20c4c5cc'],
    ['shift_jis', '会議のメモを送ります。', '89ef8b6382cc8381838282f0919782e882dc82b78142'],
    ['iso-2022-jp', '会議のメモ', '1b244232713544244e256125621b2842'],
    ['euc-jp', '会議のメモを送ります。', 'b2f1b5c4a4cea5e1a5e2a4f2c1f7a4eaa4dea4b9a1a3'],
    ['euc-kr', '회의 내용을 정리했습니다', 'c8b8c0c720b3bbbfebc0bb20c1a4b8aec7dfbdc0b4cfb4d9'],
    [
      'gb18030',
      '这是我们的会议记录，大家可以看看',
      'd5e2cac7ced2c3c7b5c4bbe1d2e9bcc7c2bca3acb4f3bcd2bfc9d2d4bfb4bfb4',
    ],
    [
      'big5',
      '這是我們的會議記錄，大家可以看看',
      'b36fac4fa7daadccaabab77cc4b3b04fbffda141a46aae61a569a548acddacdd',
    ],
    ['windows-1253', 'Αγορά από κατάστημα', 'c1e3eff1dc20e1f0fc20eae1f4dcf3f4e7ece1'],
    ['windows-1255', 'קניה בחנות', 'f7f0e9e420e1e7f0e5fa'],
    ['windows-1256', 'شراء من متجر', 'd4d1c7c120e3e420e3caccd1'],
    [
      'windows-1257',
      'Pirkinys parduotuvėje, žąsis',
      '5069726b696e79732070617264756f747576eb6a652c20fee0736973',
    ],
    ['macintosh', 'Größe, Käse, Nüsse', '47729aa7652c204b8a73652c204e9f737365'],
    // Names at banks are in narrow letters.
    ['shift_jis', '日付,摘要 2024/3/1,ｶ)ﾃﾝｷ', '93fa95742c9345977620323032342f332f312cb629c3ddb7'],
    [
      'ibm850',
      'Müller, München, Böhm, Köln',
      '4d816c6c65722c204d816e6368656e2c204294686d2c204b946c6e',
    ],
    ['ibm852', 'Świeży chleb, Pączki', '97776965be792063686c65622c2050a5637a6b69'],
    ['iso-8859-2', 'Świeży chleb, Pączki', 'a6776965bf792063686c65622c2050b1637a6b69'],
    ['ibm866', 'Списание со счёта', '91afa8e1a0ada8a520e1ae20e1e7f1e2a0'],
    ['iso-8859-5', 'Привет, список дел', 'bfe0d8d2d5e22c20e1dfd8e1deda20d4d5db'],
    ['x-mac-cyrillic', 'Привет, Список дел', '8ff0e8e2e5f22c2091efe8f1eeea20e4e5eb'],
    ['windows-874', 'รายงานการประชุมของเรา', 'c3d2c2a7d2b9a1d2c3bbc3d0aad8c1a2cda7e0c3d2'],
  ])('%s', (charset, text, hex) => {
    expect(detectCharset(bytes(hex))).toBe(charset)
    expect(decodeText(charset, bytes(hex))).toBe(text)
  })
  it('has amounts of money in Japan with their sign', () => {
    const text = '金額,\\12,800 C:\\2024 "\\0022'
    const [amount, path, escaped] = ['5c31322c383030', '433a5c32303234', '225c30303232']
    // A string pattern replaces just the first match, so only the amount is expected to get its
    // "¥". The path is spared for the colon before its backslash, the last one for the "00" after
    // it.
    expect(decodeText('shift_jis', bytes(`8be08a7a2c${amount}20${path}20${escaped}`))).toBe(
      text.replace('\\', '¥'),
    )
  })

  it('leaves the styles of a web page in Japan as they are', () => {
    // Both backslashes in here stand between a quote and a digit, as one before an amount could.
    // They stay because the style element and the tag are each matched as a whole.
    const page = (sign: string) =>
      `<style>a{content:"\\2022"}</style><td style='b:"\\5E74"'>${sign}1,200</td>`
    const stored = new TextEncoder().encode(page('\\'))
    expect(decodeMarkup('shift_jis', stored)).toBe(page('¥'))
  })

  it.each([
    ['Café', '436166e9'],
    ['It’s done – 5 €', '4974927320646f6e65209620352080'],
    ['20°C', '3230b043'],
    ['10 µF ±5 %', '313020b54620b1352025'],
    ['Nº 3ª', '4eba2033aa'],
    ['Nº;Cãibras;Manhãzinha', '4eba3b43e369627261733b4d616e68e37a696e6861'],
    ['Prix à payer', '5072697820e0207061796572'],
    ['Ärger mit Öl', 'c472676572206d697420d66c'],
    ['about\xa0the story of\xa0them', '61626f7574a07468652073746f7279206f66a07468656d'],
    ['Quantità, Ø 20', '5175616e746974e02c20d8203230'],
  ])('is taken for a western one where it says little: %s', (text, hex) => {
    expect(detectCharset(bytes(hex))).toBe('windows-1252')
    expect(decodeText('windows-1252', bytes(hex))).toBe(text)
  })

  it.each([
    ['שם,סכום,דוד,רות', 'f9ed2cf1ebe5ed2ce3e5e32cf8e5fa'],
    ['לחם;חלב;ביצים;גבינה', 'ece7ed3be7ece13be1e9f6e9ed3be2e1e9f0e4'],
    ['5 кг;120 грн', '3520eae33b31323020e3f0ed'],
    ['Stylo 5 €', '5374796c6f203520a4'],
    ['Datum;Částka', '446174756d3bc8e173746b61'],
    ['Chleb;4,50 zł', '43686c65623b342c3530207ab3'],
    ['Pivo;59 Kč', '5069766f3b3539204be8'],
    ['ΕΠΩΝΥΜΟ;ΟΝΟΜΑ;ΜΑΡΙΑ;ΠΑΤΡΑ', 'c5d0d9cdd5cccf3bcfcdcfccc13bccc1d1c9c13bd0c1d4d1c1'],
    ['КОД;НАИМЕНОВАНИЕ;ХЛЕБ РЖАНОЙ', 'ebefe43beee1e9ede5eeeff7e1eee9e53be8ece5e220f2f6e1eeefea'],
    ['ŽENA;ÚPLNĚ;SKUTEČNĚ;MYŠLENÍ', 'ae454e413bda504c4ecc3b534b555445c84ecc3b4d59a94c454ecd'],
    ['moč;določili;sočutja – učenja', '6d6fe83b646f6c6fe8696c693b736fe875746a6120962075e8656e6a61'],
    ['Produs;tăiat', '50726f6475733b74e3696174'],
    ['nombre;página;más', '6e6f6d6272653b70a067696e613b6da073'],
    ['Geschenke für Kinder', '4765736368656e6b6520668172204b696e646572'],
  ])('is read by its letters where there are few: %s', (text, hex) => {
    // The name is left open, since several character sets can give the same text: 0x81 is "ü" in
    // both ibm850 and ibm852.
    expect(decodeText(detectCharset(bytes(hex)), bytes(hex))).toBe(text)
  })

  it('stays UTF-8 with a broken byte in it', () => {
    // Nine times six letters beyond ASCII and one replacement character make 55, far from the
    // third that would rule out UTF-8.
    const text = new TextEncoder().encode('Übergrößenträger für Köln. '.repeat(9))
    expect(detectCharset(Uint8Array.of(...text, 0xff))).toBe('utf-8')
  })

  it('stays UTF-8 where another program has cut a letter or added lines', () => {
    // One of four foreign characters is broken, which is still within a third. The "ö" in the same
    // line shows that the line is UTF-8, so it isn't read in an older character set.
    const cut = bytes('4dc3bc6c6c65723b4dc3bc6e6368656e0a42c3686d3b4bc3b66c6e')
    expect(decodeText(detectCharset(cut), cut)).toBe('Müller;München\nB\ufffdhm;Köln')
    // The second line has no intact letter beyond ASCII. Its 10 bytes would be 14 with real
    // replacement characters, so it is decoded on its own.
    const added = bytes('4dc3bc6c6c65723b4dc3bc6e6368656e0a47726fdf3b46fc727468')
    expect(decodeText('utf-8', added)).toBe('Müller;München\nGroß;Fürth')
    // The decoded text lacks the three bytes of the mark, so the first line has to be cut out from
    // behind them.
    const marked = bytes('efbbbf47726fdf0a4dc3bc6c6c6572')
    expect(decodeText('utf-8', marked)).toBe('Groß\nMüller')
    // Here the replacement characters are stored in the file, three bytes each. The line encodes
    // to its own length again and must stay as it is.
    const lost = 'Müller;München\nGro\ufffd;F\ufffdrth'
    expect(decodeText('utf-8', new TextEncoder().encode(lost))).toBe(lost)
  })
})
