/**
 * The elements of a paragraph whose text isn't shown: what was deleted or moved away, and properties. All others may have
 * text inside.
 */
export const withoutText: ReadonlySet<string> = new Set([
  'w:pPr',
  'w:del',
  'w:moveFrom',
  'w:sdtPr',
  'w:sdtEndPr',
  'w:smartTagPr',
  'w:customXmlPr',
])
