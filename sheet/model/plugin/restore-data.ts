import { copyPlain } from '../../shared/copy-plain.ts'
import type { BorderValue } from '../style/border-sides.ts'
import type { StyleType } from '../style/cell-style-setters.ts'
import type { AlignmentValues, FillValues, FontValues } from '../style/part-records.ts'
import type { CellStyleRow, LineStyleRow } from '../style/style-changes.ts'
import type { ScopedName } from '../workbook/name-manager.ts'
import type { HyperlinkJson } from '../workbook/snapshot.ts'

export type NoteRow = readonly [row: number, col: number, text: string | null | undefined]

/** What a change of this sheet did to others and to what belongs to the workbook, for its undo. */
export interface CrossRestoreData {
  /** By sheet id, then by the name of what changed there, such as "hyperlink". */
  readonly crossInfo?: Readonly<Record<string, Readonly<Record<string, unknown>>>> | null
  readonly define?: readonly ScopedName[] | null
  readonly pivotTable?: {
    readonly sources: readonly (readonly [cacheId: string, source: unknown])[]
  } | null
}

/** What the undo of a moved or removed block restores. */
export interface AppliedChanges extends CrossRestoreData {
  readonly filter?: unknown
}

/** What a plugin would lose with removed rows or columns, so that an undo can bring it back. */
export interface RemovedInfo {
  readonly pluginName: string
  readonly rowInfo?: unknown
  readonly colInfo?: unknown
}

/** All that was in rows or columns when they were removed. They come back with it. */
export interface RestoreData extends CrossRestoreData {
  readonly format?: {
    readonly font?: readonly CellStyleRow<Partial<FontValues> | null>[]
    readonly fill?: readonly CellStyleRow<Partial<FillValues> | null>[]
    readonly alignment?: readonly CellStyleRow<Partial<AlignmentValues> | null>[]
    readonly border?: readonly CellStyleRow<BorderValue>[]
    readonly numberFormat?: readonly CellStyleRow<string | null>[]
    readonly quotePrefix?: readonly CellStyleRow<boolean | null>[]
  }
  /** By the kind of style, what the lines have for all their cells. */
  readonly lineFormat?: readonly (readonly [type: StyleType, lines: readonly LineStyleRow[]])[]
  /** Rich texts in their JSON form. */
  readonly changes?: [row: number, col: number, value: unknown][]
  readonly notes?: readonly NoteRow[]
  readonly hyperlinks?: readonly HyperlinkJson[]
  /** What each plugin kept of the lines. */
  readonly info?: readonly RemovedInfo[]
}

/**
 * A copy of which a sheet may keep and change what it likes. The rows of plain values are shared: a removed
 * column may have a hundred thousand.
 */
export function copyRestoreData<Data extends RestoreData>({ changes, ...others }: Data): Data {
  const isPlain = changes?.every(([, , value]) => typeof value !== 'object') ?? true
  return {
    ...copyPlain(others),
    ...(changes && { changes: isPlain ? changes : copyPlain(changes) }),
  } as Data
}
