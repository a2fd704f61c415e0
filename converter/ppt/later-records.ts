import { type ArtRecord, findRecord, readRecords } from '../art/records.ts'
import { deckRecord } from './record-types.ts'
import { readString } from './stored-string.ts'

/** Numbered lists came later than the format: what says so stands apart, under this name. */
const laterVersion = '___PPT9'

/** The records that a later version added to these. */
export function laterRecords(records: readonly ArtRecord[]): ArtRecord[] {
  const tags = findRecord(records, deckRecord.extensions)
  for (const { type, content } of tags ? readRecords(tags.content) : []) {
    if (type !== deckRecord.extension) continue
    const inner = readRecords(content)
    if (readString(inner) !== laterVersion) continue
    const found = findRecord(inner, deckRecord.extensionContent)
    return found ? readRecords(found.content) : []
  }
  return []
}
