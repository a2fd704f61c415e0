import { deepMerge } from '#kit/core/deep-merge.ts'
import type { Point } from '../align/align-manager.ts'
import type { Alignment, AlignmentRecord } from '../align/use-align.ts'
import { remind } from '../console.ts'
import type { ComponentInstance } from '../events/component-instance.ts'
import { definePropType } from '../props.ts'

/** Deprecated: fields had these for their popup before `alignment`, which says both. */
export const olderAlignmentProps = {
  align: String,
  dropdownOffset: definePropType<Point>(Array),
}

interface OlderAlignment {
  readonly align?: string
  readonly dropdownOffset?: Point
}

/** The alignment of a field's popup: what the older properties say stands over the configured one. */
export function withOlderAlignment(
  configured: Alignment,
  component: ComponentInstance & OlderAlignment,
): AlignmentRecord {
  const { align, dropdownOffset } = component
  if (align !== undefined || dropdownOffset !== undefined) {
    remind(
      "The prop 'align', 'dropdownOffset' is deprecated, please use 'alignment' instead.",
      component,
    )
  }
  const alignment = align ?? configured
  const base = typeof alignment === 'string' ? { pos: alignment } : alignment
  return deepMerge<AlignmentRecord>(base, { offset: dropdownOffset })
}
