/** What shows an office file: each is named after the endings of its modern files. */
export type OfficeKind = 'docx' | 'pptx' | 'xlsx'

/** What files are written in: `older` ones are binary, and `open` is OpenDocument. */
export type OfficeFormat = 'modern' | 'older' | 'open' | 'rtf' | 'csv'

/** The endings of all office files that the viewer shows. */
const endings: Readonly<Record<OfficeKind, Partial<Readonly<Record<OfficeFormat, string>>>>> = {
  docx: { modern: 'docm docx dotm dotx', older: 'doc dot wps wpt', open: 'odt ott', rtf: 'rtf' },
  pptx: {
    modern: 'potm potx ppsm ppsx pptm pptx',
    older: 'dps dpt pot pps ppt',
    open: 'odp otp',
  },
  xlsx: {
    modern: 'xlam xlsm xlsx xltm xltx',
    older: 'et ett xla xls xlt',
    open: 'ods ots',
    csv: 'csv',
  },
}

export function officeEndings(kind: OfficeKind): string[] {
  return Object.values(endings[kind]).flatMap(list => list.split(' '))
}

/** What a file named so should be, in small letters. Undefined for all but office files. */
export function formatOfEnding(
  ending: string,
): { readonly kind: OfficeKind; readonly format: OfficeFormat } | undefined {
  return formats.get(ending)
}

const formats = new Map(
  (Object.keys(endings) as OfficeKind[]).flatMap(kind =>
    (Object.keys(endings[kind]) as OfficeFormat[]).flatMap(format =>
      endings[kind][format]!.split(' ').map(ending => [ending, { kind, format }] as const),
    ),
  ),
)
