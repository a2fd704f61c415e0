import type { AttrSpec } from './attr-spec.ts'

/** The attributes of a node or mark. Never written to after they are computed. */
export type AttrValues = Readonly<Record<string, unknown>>

/** What a type says of its attributes, by name. */
export type AttrMap = Readonly<Record<string, AttrSpec>>
