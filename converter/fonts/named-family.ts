import { escapeXml } from '#common/markup/escape-xml.ts'

/**
 * For the "font-family" in an attribute. Empty for a font without a name. Double quotes would be written as `&quot;`,
 * and lists of fonts are read up to the next semicolon.
 */
export function namedFamily(name: string): string {
  const family = name.replace(/['\\\n]/g, '')
  return family && `'${escapeXml(family)}', `
}
