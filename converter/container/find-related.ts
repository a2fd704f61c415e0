import type { Relationship } from './office-package.ts'

/** The name of the first part of this type inside the file. */
export function findRelated(
  relationships: ReadonlyMap<string, Relationship>,
  type: string,
): string | undefined {
  for (const one of relationships.values()) {
    if (one.type === type && !one.external) return one.target
  }
  return undefined
}
