/** What the engine counts in by itself */
const formats = new Set([
  'decimal',
  'decimalZero',
  'lowerLetter',
  'upperLetter',
  'lowerRoman',
  'upperRoman',
  'chineseCounting',
  'chineseCountingThousand',
  'chineseLegalSimplified',
  'ideographDigital',
  'ideographLegalTraditional',
  'taiwaneseCounting',
  'taiwaneseCountingThousand',
  'taiwaneseDigital',
  // writes nothing
  'none',
])

const nearestFormats = new Map([
  ['japaneseCounting', 'taiwaneseCountingThousand'],
  ['japaneseDigitalTenThousand', 'ideographDigital'],
  ['japaneseLegal', 'ideographLegalTraditional'],
  ['koreanDigital2', 'ideographDigital'],
])

/** The one in which the engine comes nearest to how a file counts. */
export const engineFormat = (format: string): string =>
  formats.has(format) ? format : (nearestFormats.get(format) ?? 'decimal')
