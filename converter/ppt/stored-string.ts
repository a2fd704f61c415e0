import { type ArtRecord, findRecord } from '../art/records.ts'
import { deckRecord } from './record-types.ts'

/** The text of the string among these records that has the instance; undefined where there is none. */
export function readString(records: readonly ArtRecord[], instance?: number): string | undefined {
  const content = findRecord(records, deckRecord.string, instance)?.content
  const letterSize = 2
  return content?.text(0, Math.floor(content.length / letterSize))
}
