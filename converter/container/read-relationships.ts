import { childrenNamed, type XmlElement } from '../xml/xml-element.ts'
import type { Relationship } from './office-package.ts'
import { resolvePartName } from './part-name.ts'

/** The relationships of `part` by id. `list` is the root of the part that has them. */
export function readRelationships(
  list: XmlElement | undefined,
  part: string,
): ReadonlyMap<string, Relationship> {
  const relationships = new Map<string, Relationship>()
  for (const { attributes } of childrenNamed(list, 'Relationship')) {
    const { Id, Type = '', Target = '', TargetMode } = attributes
    if (Id === undefined) continue
    const external = TargetMode === 'External'
    relationships.set(Id, {
      type: Type.slice(Type.lastIndexOf('/') + 1),
      target: external ? Target : resolvePartName(part, Target),
      external,
    })
  }
  return relationships
}
