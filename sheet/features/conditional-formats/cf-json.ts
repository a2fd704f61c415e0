import type { ConditionalStyle } from '../../model/cells/cell-properties.ts'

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

/** Rules that look for a text. Their `f1` is built from that, which is a formula where it begins with "=". */
export const textTypes: ReadonlySet<string> = new Set([
  'containsText',
  'notContainsText',
  'beginsWith',
  'endsWith',
])
