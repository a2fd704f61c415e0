import { base64Bytes } from '#common/base64-bytes.ts'
import { BuiltPackage } from '../container/built-package.ts'
import { findMainPart } from '../container/main-part.ts'
import type { OfficePackage, Relationship } from '../container/office-package.ts'
import { relationshipsPartOf } from '../container/part-name.ts'
import { readRelationships } from '../container/read-relationships.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import {
  childElement,
  childrenNamed,
  elements,
  ownText,
  type XmlElement,
} from '../xml/xml-element.ts'

/** `root` holds the parts of a modern file: XML as it is, and all others as letters. */
export function openFlatPackage(root: XmlElement, budget: ReadingBudget): OfficePackage {
  const parts = childrenNamed(root, 'pkg:part')
  // One of the parts says which is the main one, so these have to be there first.
  const mainPart = findMainPart(new FlatPackage(parts, '', budget))
  return new FlatPackage(parts, mainPart, budget)
}

class FlatPackage extends BuiltPackage {
  constructor(parts: readonly XmlElement[], mainPart: string, budget: ReadingBudget) {
    super(mainPart, budget)
    for (const part of parts) {
      const name = part.attributes['pkg:name']
      const xml = childElement(part, 'pkg:xmlData')
      const [content] = xml ? elements(xml) : []
      const data = childElement(part, 'pkg:binaryData')
      if (name && content) this.add(name, content)
      else if (name && data) this.addLater(name, () => base64Bytes(ownText(data)))
    }
  }

  override relationshipsOf(part: string): ReadonlyMap<string, Relationship> {
    return readRelationships(this.readXml(relationshipsPartOf(part)), part)
  }
}
