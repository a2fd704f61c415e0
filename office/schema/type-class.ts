import type { NodeType } from '#office/model/schema/node-type.ts'

/** A class of node types that a mixin can build on. */
// biome-ignore lint/suspicious/noExplicitAny: TypeScript takes only a constructor of `any[]` as the base of a mixin
export type TypeClass<T extends NodeType = NodeType> = new (...args: any[]) => T
