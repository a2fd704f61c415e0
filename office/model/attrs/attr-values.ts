import { trimTrailingNulls } from '../util/lists.ts'
import type { AttrSpec } from './attr-spec.ts'

/** The attributes of a node or mark. Never written to after they are computed. */
export type AttrValues = Readonly<Record<string, unknown>>

/** What a type says of its attributes, by name. */
export type AttrMap = Readonly<Record<string, AttrSpec>>

/**
 * The list with each element changed: the same object when no element differs, else a new one without
 * the empty elements at its end. A result of nothing counts as null.
 */
export function mapElements(
  list: readonly unknown[],
  change: (element: unknown) => unknown,
): readonly unknown[] {
  let changed: unknown[] | undefined
  for (let i = 0; i < list.length; i++) {
    const result = change(list[i]) ?? null
    if (result === (list[i] ?? null)) continue
    changed ??= [...list]
    changed[i] = result
  }
  return changed ? trimTrailingNulls(changed) : list
}
