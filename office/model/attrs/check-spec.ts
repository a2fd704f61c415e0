/*
 * Throws when the options of an attribute's spec can't hold together, and otherwise gives nothing
 * back. Pairs of options are compared first, then the normalizer is run on the spec's own default
 * and empty values. The first conflict found ends the check.
 */
import type { AttrSpec } from './attr-spec.ts'
import { isAttrsRequired } from './default-attrs.ts'
import type { AttrNormalizer } from './preset-normalizers.ts'

/** Refuses options that contradict each other, while the type that declares them is made. */
export function checkSpec(spec: AttrSpec): void {
  if (spec.hasValue()) {
    for (const option of ['optional', 'deep', 'array'] as const) {
      if (spec[option]) refuse(`with both default value and \`${option}\``)
    }
  }
  if (spec.deep) {
    if (spec.array) refuse('with both `deep` and `array`')
    if (spec.normalizer) refuse('with both `deep` and `normalizer`')
    // Asked without values, this tells whether an empty record would lack something. A member with
    // neither a default, `optional` nor `array` is refused here; one with default 1 passes.
    if (spec.optional && isAttrsRequired(spec.deep)) {
      refuse('with both `deep` and `optional` while there is required attribute inside `deep`')
    }
  }
  if (spec.normalizer) {
    if (spec.array) refuse('with both `array` and `normalizer`')
    checkNormalizer(spec, spec.normalizer)
  }
  if (spec.clearable && !spec.settable) refuse('with clearable but non-settable')
}

function refuse(what: string): never {
  throw new Error(`Can not create attribute ${what}.`)
}

function checkNormalizer(spec: AttrSpec, normalizer: AttrNormalizer): void {
  if (spec.hasValue()) {
    const value = spec.getValue()
    const normalized = normalizer(value)
    // biome-ignore lint/suspicious/noDoubleEquals: a numeric text may stand for its number
    if (value != normalized) refuseValue('default', value, normalized)
  }
  const empty = spec.empty_value
  if (empty == null) return
  const normalized = normalizer(empty)
  // An empty value may be rejected by the normalizer, but not turned into another. The comparison
  // is strict: '1' becoming 1 passes as a default, yet fails here.
  if (normalized != null && normalized !== empty) refuseValue('empty', empty, normalized)
}

function refuseValue(kind: string, value: unknown, normalized: unknown): never {
  throw new Error(
    `Given ${kind} value can not pass given normalizer. ${JSON.stringify(value)} => ${JSON.stringify(normalized)}`,
  )
}
