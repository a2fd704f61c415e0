import { randomId } from '#common/random-id.ts'

/** A document of plain records, which can't be searched: it keeps the ids that it gave. */
interface SimpleDocument {
  readonly isSimpleDOM: true
  readonly orliIdMap: Record<string, string>
}

/** An id that no element of the document carries in the attribute. */
export function uniqueDomId(document: Document | SimpleDocument, attribute: string): string {
  const isSimple = 'isSimpleDOM' in document
  let id: string
  do id = randomId()
  while (
    isSimple
      ? Object.hasOwn(document.orliIdMap, id)
      : document.querySelector(`[${attribute}="${id}"]`)
  )
  if (isSimple) document.orliIdMap[id] = attribute
  return id
}
