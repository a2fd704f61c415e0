import { escapeXml } from '#common/markup/escape-xml.ts'

/**
 * A font for the "font-family" in an attribute, with a comma for those after it: `'Arial', `. Empty for a font without a
 * name. Double quotes would be written as `&quot;`, and lists of fonts are read up to the next semicolon.
 */
export function namedFamily(name: string): string {
  const family = name.replace(/['\\\n]/g, '')
  return family && `'${escapeXml(family)}', `
}
