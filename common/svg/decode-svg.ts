import { charsetOfXml } from '../charsets/xml-charset.ts'

/** Characters among which the document type is looked for, and by which its entities may make a text longer */
const headLength = 65_536
const mostAdded = 2_000_000

/**
 * The text of a drawing, in whatever character set it says. What its document type declares is put in:
 * drawing programs write the addresses of namespaces so.
 */
export function decodeSvg(bytes: Uint8Array): string {
  const text = new TextDecoder(charsetOfXml(bytes)).decode(bytes)
  const type = /<!DOCTYPE[^[>]*\[([\s\S]*?)\]\s*>/.exec(text.slice(0, headLength))
  return type ? withEntities(text.slice(type.index + type[0].length), type[1]!) : text
}

/** Entities within entities aren't looked up: no program writes them, and they grow without end. */
function withEntities(text: string, declarations: string): string {
  const values = new Map<string, string>()
  const pattern = /<!ENTITY\s+([\w.:-]+)\s+(?:"([^"]*)"|'([^']*)')/g
  for (const [, name, quoted, value = quoted] of declarations.matchAll(pattern)) {
    if (!values.has(name!)) values.set(name!, value!)
  }
  let added = 0
  return text.replace(/&([\w.:-]+);/g, (reference, name: string) => {
    const value = values.get(name)
    if (value === undefined) return reference
    added += value.length
    if (added > mostAdded) throw new Error('The entities of the drawing are too long.')
    return value
  })
}
