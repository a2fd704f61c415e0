import type { AttrSpec } from './attr-spec.ts'
import {
  checkAttr,
  checkAttrs,
  copyAttr,
  copyAttrs,
  invertAttr,
  invertAttrs,
} from './change-attrs.ts'
import { checkSpec } from './check-spec.ts'
import { copyableAttr, copyableAttrs, isAttrCopyable, isAttrsCopyable } from './copyable-attrs.ts'
import {
  computeAttrsEmptyValue,
  defaultAttrs,
  emptyAttrs,
  isAttrRequired,
  isAttrsRequired,
} from './default-attrs.ts'
import { mergeAttrs } from './merge-attrs.ts'

/**
 * The operations on records of attributes, under the names by which the engine calls them. They never
 * write to what they are given, and give back the very same object when nothing changes. `AttrSpec` adds those
 * that compute, complete and normalise values.
 */
export abstract class AttrSpecBase {
  /** Only during development: specs are all written in the code, so a shipped one has been checked. */
  protected check(this: AttrSpec): void {
    if (import.meta.env.DEV) checkSpec(this)
  }

  static readonly defaultAttrs = defaultAttrs
  static readonly emptyAttrs = emptyAttrs
  static readonly computeAttrsEmptyValue = computeAttrsEmptyValue
  static readonly isAttrRequired = isAttrRequired
  static readonly isAttrsRequired = isAttrsRequired
  static readonly checkAttr = checkAttr
  static readonly checkAttrs = checkAttrs
  static readonly copyAttr = copyAttr
  static readonly copyAttrs = copyAttrs
  static readonly invertAttr = invertAttr
  static readonly invertAttrs = invertAttrs
  static readonly isAttrCopyable = isAttrCopyable
  static readonly isAttrsCopyable = isAttrsCopyable
  static readonly copyableAttr = copyableAttr
  static readonly copyableAttrs = copyableAttrs
  static readonly mergeAttrs = mergeAttrs
}
