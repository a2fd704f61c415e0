import type { XmlElement } from '../../xml/xml-element.ts'
import type { RecordReader } from '../record-reader.ts'
import { laterHeadSize } from '../records.ts'

/** A rule as it stands in its record. */
export interface StoredRule {
  readonly kind: number
  readonly operator: number
  /** bytes of its formulas, which follow each other in `formulas` */
  readonly sizes: readonly number[]
  readonly formulas: RecordReader
  readonly overlay: XmlElement
  readonly stops: boolean
}

/** A rule as programs since 2007 store it, with its place among all. */
interface LaterRule extends Omit<StoredRule, 'overlay'> {
  readonly look: RecordReader
  /** bytes of it */
  readonly lookSize: number
  readonly priority: number
  /** what only rules of its kind have */
  readonly settings: RecordReader
}

/** in the flags of a rule: where it holds, those after it don't count */
export const stopBit = 2

export function readLaterRule(record: RecordReader): LaterRule {
  record.skip(laterHeadSize)
  const kind = record.u8()
  const operator = record.u8()
  const [first, second] = [record.u16(), record.u16()]
  const lookSize = record.u32()
  const look = record.clone()
  // A look without content has two bytes of it nevertheless.
  record.skip(lookSize || 2)
  const formulas = record.clone()
  record.skip(first + second)
  // a formula that tells whether the rule is in force
  record.skip(record.u16())
  const stops = (record.u8() & stopBit) !== 0
  const priority = record.u16()
  // the menu's name for the rule, by number
  record.skip(2)
  const sizes = [first, second]
  return { kind, operator, sizes, look, lookSize, formulas, stops, priority, settings: record }
}
