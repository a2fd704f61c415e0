/*
 * Shorthands for version configs: one mixin for many node types, and steps without settings as
 * JSON.
 */
import type { StepJson } from '#office/editing/steps/step.ts'
import type { NodeTypeClass } from '#office/model/schema/node-type.ts'
import type { NodeItemOverride } from '#office/model/schema/schema-spec.ts'

export type NodeTypeMixin = (Base: NodeTypeClass) => NodeTypeClass

/** The same change for several types of nodes. */
export function mixinto(
  names: readonly string[],
  type: NodeTypeMixin,
): Record<string, NodeItemOverride> {
  return Object.fromEntries(names.map(name => [name, { type }]))
}

/**
 * Only the type is written here; createContexts adds the version to each step later.
 */
export function listSteps(...types: readonly { readonly stepType: string }[]): readonly StepJson[] {
  return types.map(({ stepType }) => ({ stepType }))
}
