import { strToU8, zipSync } from 'fflate'
import type { OfficePackage } from '../container/office-package.ts'
import { openPackage } from '../container/open-package.ts'

/** Texts or bytes by part name, such as "word/document.xml". Namespaces need not be declared. */
export type Parts = Readonly<Record<string, string | Uint8Array>>

export function makePackage(parts: Parts): OfficePackage {
  return openPackage(packParts(parts))
}

export function packParts(parts: Parts): Uint8Array {
  const entries = Object.entries(parts).map(([name, content]) => [
    name,
    typeof content === 'string' ? strToU8(content) : content,
  ])
  return zipSync(Object.fromEntries(entries))
}

/**
 * The text of a relationships part ("word/_rels/document.xml.rels"), from type and target by id.
 * Targets with a scheme are external.
 */
export function relationshipsXml(
  byId: Readonly<Record<string, readonly [type: string, target: string]>>,
): string {
  const list = Object.entries(byId).map(([id, [type, target]]) => {
    const mode = /^[a-z]+:/.test(target) ? ' TargetMode="External"' : ''
    return `<Relationship Id="${id}" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/${type}" Target="${target}"${mode}/>`
  })
  return `<Relationships xmlns="http://schemas.openxmlformats.org/package/2006/relationships">${list.join('')}</Relationships>`
}
