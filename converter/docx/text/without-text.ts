/** What is gone, and what only describes. All other elements of a paragraph may have text inside. */
export const withoutText: ReadonlySet<string> = new Set([
  'w:pPr',
  'w:del',
  'w:moveFrom',
  'w:sdtPr',
  'w:sdtEndPr',
  'w:smartTagPr',
  'w:customXmlPr',
])
