import { isList } from '#common/is-list.ts'
import { isRecord } from '#common/is-record.ts'
import type { ConditionalStyle } from '../../model/cells/cell-properties.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'

/** A conditional format as snapshots and commands have it. */
export type CfJson = {
  readonly cfId: string
  /** "cellIs", a kind of text rule, or another one, whose `f1` is the whole test. */
  readonly type?: string | undefined
  readonly op?: string | undefined
  readonly style?: ConditionalStyle | undefined
  readonly f1?: unknown
  readonly f2?: unknown
  /** What a text rule looks for, as somebody typed it. */
  readonly text?: unknown
  /** "date" where the operands are days. */
  readonly altType?: string | undefined
  /** Labels without a sheet. */
  readonly ranges: readonly string[]
}

/** The rules of a snapshot, without what is none or says no ranges: the others are shown nevertheless. */
export function readCfs({ cfs }: Pick<SheetSnapshot, 'cfs'>): readonly CfJson[] {
  return isList(cfs) ? cfs.filter(isCfJson) : []
}

function isCfJson(json: unknown): json is CfJson {
  return isRecord(json) && isList(json.ranges)
}

/** Rules that look for a text. Their `f1` is built from that, which is a formula where it begins with "=". */
export const textTypes: ReadonlySet<string> = new Set([
  'containsText',
  'notContainsText',
  'beginsWith',
  'endsWith',
])
