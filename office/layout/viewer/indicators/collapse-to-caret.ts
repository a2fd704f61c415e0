/*
 * Gives indicator controls a caret in place of a selection: a text selection collapses, and
 * another kind takes a text position near its start.
 */
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { SelectionRange } from '#office/model/selection/selection-range.ts'
import { TextSelection } from '#office/model/selection/text-selection.ts'
import type { BoundSelection } from './indicator-control.ts'

/** The caret that stands for a selection; nothing for what isn't in text. */
export function collapseToCaret(selection: MultiSelection): BoundSelection | undefined {
  if (!selection.$editor) return undefined
  const current = selection.selection()
  // Selected cells, for example, have no caret of their own.
  const caret =
    current instanceof TextSelection
      ? current.collapse()
      : SelectionRange.findNear(current.$from, 1, { text_only: true })
  return { sel: caret.toMultiSelection(), update: false }
}
